/*
 * Runs the relic page, which switches between a panel for opening boxes and a panel that lists
 * heroes. A click on an open button goes to RelicManager, which answers with an event; the page
 * passes a success on to the box panel, which plays the chest animation and then opens the popup
 * with the found relics. Those relics are held in the panel until they are shown, so leaving the
 * page early does not lose them. Picking a hero opens the page for wearing relics.
 */
#include "game/meta/relics/relic_form.h"

#include "engine/app/texts.h"
#include "game/core/asset_ids.h"
#include "game/core/enums/heroes.h"
#include "game/core/form_ids.h"
#include "game/core/queries.h"
#include "game/core/red_dots.h"
#include "game/meta/heroes/hero_cell.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_events.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/relics/relic_manager.h"
#include "game/save/views/pictures.h"
#include "game/ui/number_text.h"

#include <algorithm>

namespace game {

using engine::Text;

// ---- Relic box

namespace {
constexpr int FirstKey = CopperKeyId; // item id of the first key; the other two keys have the next ids
// Number of keys that the first and the second open button use.
constexpr int Times[] = {1, 10};
}

void RelicBoxPanel::Bind()
{
    BindTabs("boxKey", {"boxType_0", "boxType_1", "boxType_2"}, [this](int box) {
        // Tab 0, 1 or 2 becomes the item id of the key, which relies on the three ids being
        // consecutive. ShowBox reverses this to get an index again.
        m_CurrenSelectBox = FirstKey + box;
        ShowBox();
    });
    for (int i = 0; i < 2; ++i) {
        const std::string button = "openBtnCom.btn_" + std::to_string(i);
        At(button + ".title").SetText(Text("text_relics_Start1time", Times[i]));
        // `i` is copied because the handler runs long after the loop has ended, while the selected
        // box is read at the time of the click.
        BindClick(button, UISounds::Click,
                  [this, i] { The<RelicManager>().OpenRelicBox(m_CurrenSelectBox, Times[i]); });
    }
    BindClick("progress.receiveBtn", UISounds::Click, [] {
        // One button has two uses: it collects when a reward is due, and otherwise opens the popup
        // of box levels.
        if (The<RelicManager>().HasBoxLevelReward())
            The<RelicManager>().ReceiveBoxLevelReward();
        else
            The<engine::Forms>().Open(UIFormId::RelicBoxLevelPopupForm);
    });
}

void RelicBoxPanel::Open()
{
    At("mask").SetVisible(false);
    Root().Play("OpenAni");
    // Searches from the last box down. With keys for the first two boxes this stops at 1; without
    // any key it ends at 0.
    int box = 2;
    while (box > 0 && GetItemNum(FirstKey + box) == 0) --box;
    SelectTab("boxKey", box);
    Invalidate();
}

void RelicBoxPanel::Refresh()
{
    const VORelicFormInfo info = The<RelicManager>().GetRelicInfo();
    const bool isLast = info.BoxLevel == info.TotalLevel;
    At("progress.receiveBtn").SetPage(The<RelicManager>().HasBoxLevelReward());
    // The full bar is 292 wide, so 30 of 120 experience gives 73. At the highest level the bar is
    // full, and the lower limit of 1 avoids a division by zero.
    At("progress.progressCom.image")
        .SetWidth(292 * (isLast ? 1 : float(info.CurrentExp) / float(std::max(info.TotalExp, 1))));
    At("progress.progress")
        .SetText(isLast ? Text("text_relics_upperlimit")
                        : Format("[color=#f9d856]{0}[/color]/{1}", info.CurrentExp, info.TotalExp));
    At("progress.level").SetText(std::to_string(info.BoxLevel));
    const int keys[] = {info.NormalBoxKeyNumber, info.AdvancedBoxKeyNumber, info.NobleBoxKeyNumber};
    for (int i = 0; i < 3; ++i)
        At(Format("boxKey.boxType_{0}.number", i)).SetText(UIExtension::GetString(float(keys[i])));
    // The key counts may have changed, and with them the state of the open buttons.
    ShowBox();
}

void RelicBoxPanel::ShowBox()
{
    // Refresh can get here before a tab was chosen. The index into `looks` would then be negative.
    if (m_CurrenSelectBox == 0) return;
    static constexpr const char* looks[] = {"Green", "Blue", "Gold"};
    const char* look = looks[m_CurrenSelectBox - FirstKey];
    At("box.tip").SetText(Text("text_Treasure_" + std::to_string(m_CurrenSelectBox)));
    for (int i = 0; i < 2; ++i) {
        // Shows the bottom and the lid of the chest.
        At(Format("box.box_{0}", i)).SetPicture(Format("Ui_RelicForm/box_{0}{1}", look, i));
        Widget& button = At(Format("openBtnCom.btn_{0}", i));
        // Each button is checked against its own count, so with 5 keys the single opening is
        // available and the tenfold one is not.
        button.SetPage(The<ItemManager>().IsEnoughItem(m_CurrenSelectBox, Times[i]));
        button.At("key.icon").SetPicture(Pictures::Item(m_CurrenSelectBox));
    }
}

void RelicBoxPanel::OnRelicBoxOpen(const VORelicGetPopupInfo& found)
{
    // Updates keys and level at once, before the animation. The relics are stored before Play
    // because its callback shows them.
    Refresh();
    m_NewRelics = found;
    At("mask").SetVisible(true);
    At("box.effect_Open").PlayEffect();
    At("box").Play("open", [this] {
        At("mask").SetVisible(false);
        At("box").Play("close");
        ShowNewRelics();
    });
}

// Also called when the player leaves the page before the chest is open.
void RelicBoxPanel::ShowNewRelics()
{
    // Empties the member while reading it. Whichever comes first, the end of the animation or the
    // closing of the page, opens the popup, and the other then finds nothing.
    if (const auto found = std::exchange(m_NewRelics, std::nullopt))
        The<engine::Forms>().Open(UIFormId::RelicGetPopupForm, *found);
}

// ---- Heroes

void RelicRolePanel::Bind()
{
    // The handler needs no index, since Refresh reads the selected tab itself.
    BindTabs("roleType", {"btn0", "btn1", "btn2", "btn3"}, [this](int) { Invalidate(); });
}

void RelicRolePanel::Open()
{
    Root().Play("OpenAni");
    SelectTab("roleType", 0);
    At("role").SetScrollPosition(0);
    InvalidateAsNew();
}

void RelicRolePanel::Refresh()
{
    const auto all = The<RelicManager>().GetRelicRoleInfo();
    auto shown = all;
    const int profession = SelectedTab("roleType");
    // Tab 0 keeps all heroes; a higher tab keeps those whose profession equals its number.
    std::erase_if(shown, [&](const auto& role) { return profession > 0 && role.RoleProfession != profession; });
    const auto draw = [&](Widget& cell, const VORelicRoleInfo& role) {
        auto& hero = ViewOf<HeroCell>(cell);
        // Copies the unfiltered list, so the wear page can switch between all heroes even if a
        // profession tab was active. The copy also outlives this call.
        hero.OnPick = [all](int roleId) {
            The<engine::Forms>().Open(UIFormId::RelicWearForm, RelicWearFormData{roleId, all});
        };
        // The pointer can be dereferenced because GetRelicRoleInfo builds its list from unlocked
        // heroes.
        hero.Show(*The<NewRoleManager>().GetUnlockRoleInfo(role.RoleId), RedTagTypeEnum::RelicRoleListBtn);
    };
    FillList("role", shown, draw, GrowIn());
}

// ---- Page

void RelicForm::Bind()
{
    // Both panels must be found before a tab handler runs, since it uses these pointers.
    m_BoxPanel = &Panel<RelicBoxPanel>("boxPanel");
    m_RolePanel = &Panel<RelicRolePanel>("rolePanel");
    BindTabs("switch", {"getRelic", "wearRelic"}, [this](int page) {
        // Switching hides one panel and reopens the other, so its animation and first selection
        // start anew.
        m_BoxPanel->SetVisible(page == 0);
        m_RolePanel->SetVisible(page == 1);
        if (page == 0)
            m_BoxPanel->Open();
        else
            m_RolePanel->Open();
    });
    BindRedDot(RedDots::RelicBoxes, "switch.getRelic.getRelicRedtag.effect");
    BindRedDot(RedDots::RelicHeroes, "switch.wearRelic.wearRelicRedtag.effect");
    // Listens for success only. On a failure the manager itself shows a tip, and the chest must
    // stay shut.
    OnSuccess<DBRelicBoxOpenEvent>([this](const auto& event) { m_BoxPanel->OnRelicBoxOpen(event.RelicPopupData); });
    On<DBRelicBoxLevelRewardReceiveEvent>([this](const auto&) { m_BoxPanel->Invalidate(); });
}

void RelicForm::OnOpened()
{
    // Goes through the tab handler, which shows and opens the box panel.
    SelectTab("switch", 0);
    CheckGuide();
}

}
