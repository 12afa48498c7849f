#include "engine/app/settings.h"
#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "engine/gui/gui.h"
#include "engine/gui/inspect.h"
#include "engine/gui/package.h"
#include "engine/input/input.h"
#include "game/core/form_ids.h"
#include "game/core/setting_keys.h"
#include "game/data/rows/system.h"
#include "game/dev/sample_player.h"
#include "game/lobby/lobby_entry.h"
#include "game/meta/activities/trial_land_manager.h"
#include "game/meta/heroes/cultivate_data.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "tests/game/ui/visible_texts.h"
#include "tests/test_game.h"

using namespace engine;
using namespace game;

namespace {

TestGameOptions SampleGame(const std::string& folder, Language speaks)
{
    WriteSamplePlayer("content/samples/player", folder);
    TestGameOptions options;
    options.DataFolder = folder;
    options.Prepare = [speaks] { The<Settings>().Set(Constant::Setting::Language, LanguageName(speaks)); };
    return options;
}

// Opens each form with its sample data, for a player in the middle of the game. All widgets must exist, no text may
// be cut off, and no button may be covered or too small. Checks both languages, on short and long screens.
TEST(Forms, AllFormsOpenAndFitTheScreen)
{
    const TemporaryFolder folder;
    for (const auto& [language, height] : {std::pair{Language::ChineseSimplified, 1200}, {Language::English, 1440}}) {
        TestGame game(SampleGame(folder.Path, language));
        The<Gui>().SetWindow({720, float(height)});
        int seen = 0;
        for (const DRUIForm* row : Rows<DRUIForm>().All()) {
            const UIFormId id = UIFormId(row->Id);
            auto& forms = The<engine::Forms>();
            if (!forms.Has(id)) continue;
            const bool isAlwaysOpen = forms.Find(id) != nullptr;
            const Form* form = game.Open(id, forms.Sample(id));
            ASSERT_TRUE(form) << row->AssetName;
            for (const float seconds : {0.8f, 4.2f}) { // some forms close early, others finish their animations late
                game.Run(seconds);
                if (!forms.Find(id)) break;
                for (const std::string& trouble : gui::Inspect(*form->RootWidget())) ADD_FAILURE() << trouble;
            }
            if (!isAlwaysOpen) forms.Close(id);
            game.Run(1 / 60.f);
            ++seen;
        }
        EXPECT_GT(seen, 10);
    }
}

template <class F>
void EachTab(Widget& widget, const F& call)
{
    const auto& looks = widget.GetNode().Attributes;
    const bool isTab = widget.GetNode().Kind == gui::Kind::Button &&
                       std::any_of(looks.begin(), looks.end(),
                                   [](const auto& item) { return item.Name == "skin" && item.Value == "tab"; });
    if (isTab && widget.IsShown() && CanPress(widget)) call(widget);
    for (int i = 0; i < widget.ChildCount(); ++i) EachTab(widget.Child(i), call);
}

// Opens each tab of six forms and checks its page: no text may be cut off, and no button covered or too small.
TEST(Forms, EveryTabFitsTheScreen)
{
    const TemporaryFolder folder;
    for (const auto& [language, height] : {std::pair{Language::English, 1200}, {Language::ChineseSimplified, 1600}}) {
        TestGame game(SampleGame(folder.Path, language));
        The<Gui>().SetWindow({720, float(height)});
        int seen = 0;
        for (const UIFormId id : {UIFormId::MallForm, UIFormId::BattlePass, UIFormId::RecruitForm,
                                  UIFormId::RelicForm, UIFormId::RoleForm, UIFormId::TaskFrom}) {
            const Form* form = game.Open(id, The<engine::Forms>().Sample(id));
            ASSERT_TRUE(form) << int(id);
            game.Run(0.5f);
            std::vector<Ref<Widget>> tabs;
            EachTab(*form->RootWidget(), [&](Widget& tab) { tabs.push_back(&tab); });
            for (const Ref<Widget>& tab : tabs) {
                if (!tab || !tab->IsShown() || !CanPress(*tab)) continue;
                PressWidget(*tab);
                game.Run(0.8f);
                for (const std::string& trouble : gui::Inspect(*form->RootWidget()))
                    ADD_FAILURE() << tab->Path() << ": " << trouble;
                ++seen;
            }
            The<engine::Forms>().Close(id);
            game.Run(1 / 60.f);
        }
        EXPECT_GT(seen, 15);
    }
}

// The sample data only show one hero, and the skills of other heroes have longer descriptions.
TEST(Forms, EverySkillFitsItsPage)
{
    const TemporaryFolder folder;
    for (const Language language : {Language::ChineseTraditional, Language::English}) {
        TestGame game(SampleGame(folder.Path, language));
        const std::string page = "RoleEquipCultivateForm.";
        for (const int hero : The<NewRoleManager>().GetAllRoleId()) {
            const Form* form =
                game.Open(UIFormId::RoleEquipCultivateForm, RoleEquipCultivateFormData{2, hero, {hero}});
            game.Run(0.8f);
            game.Press(page + "rolePanel.roleInfoPanel.skills.0");
            for (int skill = 0; skill < game.At(page + "skillContent.skills").CellCount(); ++skill) {
                game.At(page + "skillContent.skills").ScrollTo(skill);
                game.Press(Format("{0}skillContent.skills.{1}", page, skill));
                game.Run(0.3f);
                for (const std::string& trouble : gui::Inspect(*form->RootWidget())) ADD_FAILURE() << trouble;
            }
            The<engine::Forms>().Close(UIFormId::RoleEquipCultivateForm);
            game.Run(1 / 60.f);
        }
    }
}

// An offer can open by itself just when the player taps "Go out". Its buy button must not be at the same position.
TEST(Forms, OffersHaveNoBuyButtonAtTheStartButton)
{
    const TemporaryFolder folder;
    TestGame game(SampleGame(folder.Path, Language::English));
    auto& forms = The<engine::Forms>();
    auto& gui = The<Gui>();
    std::set<UIFormId> offers{UIFormId::RecommendGiftForm};
    for (const LobbyEntry& entry : The<LobbyEntries>().All()) {
        const bool comesUnasked = entry.Slot == LobbySlot::OpensWithLobby || entry.Slot == LobbySlot::AfterBattle;
        if (comesUnasked && entry.NeedsStore) offers.insert(entry.Form);
    }
    EXPECT_GT(offers.size(), 5u);
    for (const float height : {1200.f, 1560.f}) {
        gui.SetWindow({720, height});
        game.Run(0.1f);
        const Widget& out = game.At("MenuForm.main.beginBattle");
        const Vec2 middle = gui.MiddleOf(out);
        for (const UIFormId offer : offers) {
            ASSERT_TRUE(game.Open(offer, forms.Sample(offer)));
            game.Run(1);
            for (const Vec2 away : {Vec2{0, 0}, {-0.45f, -0.45f}, {0.45f, -0.45f}, {-0.45f, 0.45f}, {0.45f, 0.45f}}) {
                const Widget* touched = gui.WidgetAt(middle + Vec2{away.X * out.Width(), away.Y * out.Height()});
                for (; touched; touched = touched->Parent())
                    EXPECT_FALSE(touched->Name() == "recharge" || touched->Name().starts_with("buy"))
                        << touched->Path() << " at a height of " << height;
            }
            forms.Close(offer);
            game.Run(0.1f);
        }
    }
}

using Pages = std::map<std::string, int>; // key: widget and page set; value: visible page; no entries for list cells
template <class F>
void EachPages(Widget& widget, const F& call)
{
    for (const gui::PageSet& pages : widget.GetNode().Pages) call(widget, pages.Name);
    if (widget.GetNode().Kind == gui::Kind::List) return;
    for (int i = 0; i < widget.ChildCount(); ++i) EachPages(widget.Child(i), call);
}

// Closed forms are kept. When a form opens for another player, stage or hero, it must not show its old pages.
TEST(Forms, ReopenedFormsResetTheirPages)
{
    const TemporaryFolder folder;
    TestGame game(SampleGame(folder.Path, Language::English));
    auto& forms = The<engine::Forms>();
    for (const DRUIForm* row : Rows<DRUIForm>().All()) {
        const UIFormId id = UIFormId(row->Id);
        if (!forms.Has(id) || forms.Find(id)) continue;
        Pages seen[2];
        for (Pages& pages : seen) {
            const Form* form = game.Open(id, forms.Sample(id));
            if (!form || !form->RootWidget()) break;
            EachPages(*form->RootWidget(), [&](Widget& widget, const std::string& name) {
                pages[widget.Path() + ":" + name] = widget.PageIndex(name);
                widget.SetPage(name, widget.PageIndex(name) + 1);
            });
            forms.Close(id);
            game.Run(1 / 60.f);
        }
        EXPECT_EQ(seen[0], seen[1]) << row->AssetName;
    }
}

// Opens a question, details and a random offer, then opens and closes another page above: nothing may change.
TEST(Forms, PagesKeepTheirStateBelowOtherPages)
{
    TestGame game;
    constexpr int ChoiceBox = 5002;
    The<ItemManager>().AddItem(ChoiceBox, 1, "test");
    The<TrialLandManager>().UpdateDbData(1, 0); // the first layer of the tower always offers the same enemies
    auto& forms = The<engine::Forms>();
    const std::tuple<UIFormId, std::string, std::vector<std::string>> cases[] = {
        {UIFormId::BackpackForm, "BackpackForm.", {"main.list.0", "selectPopup.panel.selectList.1.selectBtn"}},
        {UIFormId::TrialLandForm, "TrialLandForm.", {"dailyRewardBtn", "dailyReward.dailyReward.rewardList.0"}},
        {UIFormId::RelicBoxLevelPopupForm, "RelicBoxLevelPopupForm.", {"panel.boxList.4.boxBtn"}},
        {UIFormId::WeaponUpgradeGallery, "WeaponUpgradeGalleryForm.", {"window.WeaponList.0"}},
        {UIFormId::TrialLandMonsterSelectForm, "", {}},
    };
    for (const auto& [id, name, buttons] : cases) {
        Form* form = game.Open(id, forms.Sample(id));
        game.Run(1);
        VisibleTexts before = ReadVisibleTexts(*form->RootWidget());
        for (const std::string& button : buttons) {
            game.Press(name + button);
            game.Run(0.5f);
            const VisibleTexts opened = ReadVisibleTexts(*form->RootWidget());
            EXPECT_TRUE(before != opened) << button;
            before = opened;
        }
        for (int i = 0; i < 3; ++i) {
            ASSERT_TRUE(game.Open(UIFormId::PropsTipsForm));
            game.Run(0.5f);
            forms.Close(UIFormId::PropsTipsForm);
            game.Run(0.5f);
            EXPECT_TRUE(ReadVisibleTexts(*form->RootWidget()) == before) << form->Name();
        }
        forms.Close(id);
        game.Run(0.1f);
    }
}

// A double tap must do the same as one tap where each tap shows something else.
TEST(Forms, DoubleTapShowsOneHeroAndOpensTheDetails)
{
    TestGame game;
    for (const auto& [id, button] :
         {std::pair{UIFormId::RecruitGetRoleForm, "RecruitGetRoleForm.BlockTouch"},
          {UIFormId::WeaponUpgradeGallery, "WeaponUpgradeGalleryForm.window.WeaponList.1"}}) {
        VisibleTexts seen[2];
        for (int taps = 1; taps <= 2; ++taps) {
            const Form* form = game.Open(id, The<engine::Forms>().Sample(id));
            game.Run(1);
            for (int i = 0; i < taps; ++i) {
                Press(button);
                game.Run(0.15f);
            }
            ASSERT_TRUE(form->IsOpen()) << button;
            seen[taps - 1] = ReadVisibleTexts(*form->RootWidget());
            The<engine::Forms>().Close(id);
            game.Run(0.1f);
        }
        EXPECT_TRUE(seen[0] == seen[1]) << button;
    }
}

// Escape does not close these pages here: battles, masks, the guide, choices that the player must make, the lobby's
// tabs, where Escape returns to the map, and pages that the end of a battle or the map's crate closes.
const std::vector NotClosedByEscape{UIFormId::BattleForm,
                                    UIFormId::BattleMiniGunForm,
                                    UIFormId::BattleStoryForm,
                                    UIFormId::FinishForm,
                                    UIFormId::AdsForm,
                                    UIFormId::CommonConfirmTipsForm,
                                    UIFormId::LoadingForm,
                                    UIFormId::EmptyMaskForm,
                                    UIFormId::IpadMaskForm,
                                    UIFormId::NewGuideForm,
                                    UIFormId::DailyMissionForm,
                                    UIFormId::RoleForm,
                                    UIFormId::RelicForm,
                                    UIFormId::MallForm,
                                    UIFormId::TrialLandBuffSelectForm,
                                    UIFormId::TrialLandMonsterSelectForm,
                                    UIFormId::CommonConfirmTipsForm_Top2};

TEST(Forms, EscapeClosesEachPage)
{
    const TemporaryFolder folder;
    TestGame game(SampleGame(folder.Path, Language::English));
    auto& forms = The<engine::Forms>();
    for (const DRUIForm* row : Rows<DRUIForm>().All()) {
        const UIFormId id = UIFormId(row->Id);
        if (!forms.Has(id) || forms.Find(id) || Contains(NotClosedByEscape, id)) continue;
        game.Open(id, forms.Sample(id));
        for (int i = 0; i < 9 && forms.Find(id); ++i) { // some pages show several heroes, cards or lines
            game.Run(1);
            for (const auto type : {InputEvent::Type::KeyDown, InputEvent::Type::KeyUp})
                The<Input>().Feed({.Kind = type, .Key = KeyCode::Escape});
            game.Run(0.1f);
        }
        EXPECT_FALSE(forms.Find(id)) << row->AssetName;
        forms.Close(id);
        game.ClearLobby();
    }
}

}
