/*
 * Runs the lobby: the main panel over the chapter map, the bar of tabs below, and the form that
 * joins them. MenuBottomPanel decides which tab is shown and opens or closes either the main panel
 * or the tab's own form. The main panel reads its contents afresh from the managers in Refresh, so
 * an event only has to trigger that. MenuForm connects the two, passes on the page it was opened
 * with, and gives new player levels precedence over the guide.
 */
#include "game/lobby/menu_form.h"
#include "game/meta/function_unlock.h"

#include "engine/app/settings.h"
#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "engine/app/values.h"
#include "engine/draw/camera.h"
#include "engine/gui/gui.h"
#include "engine/input/input.h"
#include "engine/world/world.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/form_ids.h"
#include "game/core/guide_events.h"
#include "game/core/queries.h"
#include "game/core/red_dots.h"
#include "game/core/scene_events.h"
#include "game/core/setting_keys.h"
#include "game/core/test_component.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/lobby/ads_box.h"
#include "game/lobby/chapter_events.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/chapter_map.h"
#include "game/lobby/go_to.h"
#include "game/lobby/lobby_forms.h"
#include "game/lobby/menu_side_panel.h"
#include "game/lobby/new_guide_manager.h"
#include "game/lobby/ready_data.h"
#include "game/meta/items/item_events.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/mall/mall_events.h"
#include "game/meta/mall/mall_manager.h"
#include "game/meta/mall/mall_target.h"
#include "game/sdk/reports.h"
#include "game/sdk/sdk_component.h"
#include "game/ui/number_text.h"

#include <set>

namespace game {

constexpr UISoundId PlayerLevelSound = 40010;
constexpr UISoundId SidePageSound = 40012;

using engine::Text;

namespace {

// A row's position in `Bottom` must equal its Entry.Order, because OnTab uses the panel's number
// as the index.
struct Tab { // a button of the bar at the bottom; Entry.Order: number of its page
    using enum UIFormId;
    const char* Name;
    LobbyEntry Entry;
    FunctionEnum Function = FunctionEnum::None; // id of the function in the table of player levels
    int Report = 0;                             // number of the button in usage reports
    const char* ReportName = "";

    MenuPanelIndexEnum Panel() const { return MenuPanelIndexEnum(Entry.Order); }
    static const Tab Bottom[];
};
struct SeenTabs { // remembers the unlocked tabs until the program exits, to mark new ones
    // False until the bar has been refreshed once. That first pass only records which tabs are
    // open; otherwise each of them would be marked as new at the start.
    bool IsInitialized = false;
    std::set<const Tab*> Open, New; // New: unlocked by the last battle and not pressed yet
};
// The "battle" row has no form, no function and no red dot. Its undefined form is how OpenPlane
// and ClosePlane recognise the main panel.
const Tab Tab::Bottom[] = {
    {"relic",
     {.Order = 0,
      .Form = RelicForm,
      .RequiredFunction = Function::Relic,
      .RedDot = RedDots::RelicTab,
      .Sound = 40003},
     FunctionEnum::Recruitment},
    {"adventure",
     {.Order = 1,
      .Form = DailyMissionForm,
      .RequiredFunction = Function::Adventure,
      .RedDot = RedDots::AdventureTab,
      .Sound = 40008},
     FunctionEnum::DailyBook},
    {"battle", {.Order = 2}},
    {"role",
     {.Order = 3, .Form = RoleForm, .RequiredFunction = Function::Role, .RedDot = RedDots::HeroTab, .Sound = 40004},
     FunctionEnum::Role,
     13,
     "主页角色按钮"},
    {"shop",
     {.Order = 4,
      .Form = MallForm,
      .RequiredFunction = Function::Shop,
      .NeedsStore = true,
      .RedDot = RedDots::ShopTab,
      .Sound = 40002},
     FunctionEnum::Shop,
     1,
     "主页商店按钮"},
};

}

// ---- The main panel

void MenuMainPanel::Bind()
{
    BindClick("beginBattle", [this] { OnBeginBattle(); });
    BindClick("map", [this] { OnMapTap(); });
    BindClick("tower", UISounds::Click, [] { GoTo(Jump::TrialLand); });
    // The names are those of the difficulty shown, not of the target: "diff" leads to the normal
    // stages and "normal" to the hard ones.
    BindClick("switchDiff.diff", [this] { DiffSwitch(StageDifficulty::Normal); });
    BindClick("switchDiff.normal", [this] { DiffSwitch(StageDifficulty::Hard); });
    BindClick("chapterBtn", UISounds::TurnPage, [] { The<engine::Forms>().Open(UIFormId::ChapterSelectForm); });
    BindClick("top.top.settingBtn", UISounds::Settings, [] { The<engine::Forms>().Open(UIFormId::SettingForm); });
    At("top.top.settingBtn").SetVisible(The<engine::Forms>().Has(UIFormId::SettingForm));
    BindClick("top.top.toShop", [this] {
        // OnDiamondsClick is set by MenuForm, because opening the shop is a matter for the bar,
        // which this panel does not know.
        if (The<SDKComponent>().GetInpSwitch()) OnDiamondsClick();
    });
    BindClick("top.top.playerLevel.playerLevelBtn", PlayerLevelSound,
              [] { The<engine::Forms>().Open(UIFormId::PlayerLevelForm); });
    BindRedDot(RedDots::PlayerLevel, "top.top.playerLevel.playerLevelBtn.redTag.effect");
    m_Left = &Panel<MenuSidePanel>("top.left");
    m_Right = &Panel<MenuSidePanel>("top.right");
    // The index is the Order of the entry in the BesideStart slot, which Refresh uses to find the
    // button.
    m_BesideStart[0] = &Panel<LobbyButton>("offLine");
    m_BesideStart[1] = &Panel<LobbyButton>("survive");
    On<SceneChapterUpDateCompletEvent>([this] { Refresh(); });
    // The button over the box has to follow the box's place on the screen, so it is worked out
    // again four times per second.
    Every(0.25f, [this] {
        ShowGuidFinger();
        ShowBoxButton();
    });
    BindClick("adsBox", UISounds::Click, [] { Fire(AdsBoxCameraLensZoom{true}); });
    On<DBRecommendGiftRefreshEvent>([this] {
        Invalidate();
        CheckRecommendGift();
    });
    BindStageJump();
}

// With test data, developers can start any stage.
void MenuMainPanel::BindStageJump()
{
    At("EnterStage").SetVisible(The<Test::TestComponent>().IsTestData);
    BindClick("EnterStage.EnterStage", [this] {
        // An empty field or a text that is no number gives 0, which selects the configured test
        // stage. An id without a row in the table does nothing.
        const int typed = std::atoi(At("EnterStage.StageNum").Text().c_str());
        const int stage = typed == 0 ? The<Test::TestComponent>().TEST_STAGE_ID : typed;
        if (engine::Rows<DRChapterStage>().Find(stage)) OpenMenuReadyBattleForm(stage);
    });
}

// Opens a new offer automatically: at once if the map is visible, otherwise when the player returns to the map.
void MenuMainPanel::CheckRecommendGift()
{
    auto& gift = The<MallManager>().RecommendGift;
    if (!gift.AutoPopup || !Root().IsShown() || !The<SDKComponent>().GetInpSwitch() || !IsUnlocked(Function::Shop) ||
        The<NewGuideManager>().FindCanGuideId() > 0)
        return;
    // Cleared only when the page really opens. If a condition above fails, the flag stays set and
    // the next call tries again.
    gift.AutoPopup = false;
    The<engine::Forms>().Open(UIFormId::RecommendGiftForm);
}

void MenuMainPanel::Open()
{
    Refresh();
    m_Left->Unfold();
    m_Right->Unfold();
    // Catches up on an offer that arrived while the map was hidden.
    CheckRecommendGift();
    The<ChapterMap>().UpDateSceneChapterProgress();
}

void MenuMainPanel::Close()
{
    The<ChapterMap>().HideLine();
    // Leaving the map returns the selection to the normal stages. OpenPlane therefore avoids
    // closing a map that should stay as it is.
    The<ChapterMap>().SetSelectDiff(StageDifficulty::Normal);
}

void MenuMainPanel::Refresh()
{
    auto& chapters = The<ChapterManager>();
    At("top.top.playerLevel.playerLevelBtn.level").SetText(std::to_string(PlayerLevel()));
    At("top.top.playerLevel.playerLevelBtn.progress.progress").SetAmount(PlayerLevelProgress());
    At("top.top.lottery.num").SetText(UIExtension::GetString(GetItemNum(int(ItemIdEnum::Bill))));
    At("top.top.toShop").SetPage("open", The<SDKComponent>().GetInpSwitch() && IsUnlocked(Function::Shop));
    At("top.top.toShop.diamond").SetText(std::to_string(GetItemNum(int(ItemIdEnum::Diamond))));

    m_Left->Show(LobbySlot::Left);
    m_Right->Show(LobbySlot::Right);
    // Both buttons are hidden first, so a place whose entry is no longer available stays empty.
    for (LobbyButton* button : m_BesideStart) button->SetVisible(false);
    for (const LobbyEntry& entry : The<LobbyEntries>().AvailableEntries(LobbySlot::BesideStart)) {
        // Order serves as the array index here, so entries of this slot may only use 0 and 1.
        m_BesideStart[entry.Order]->SetVisible(true);
        m_BesideStart[entry.Order]->Show(entry);
    }

    const int difficulty = The<ChapterMap>().GetSelectDiff();
    // The function alone does not bring the switch: there must also be an open hard chapter, and
    // the id 0 means none.
    const bool hasHard =
        IsUnlocked(Function::HardMode) && chapters.GetHighestUnlockChapterId(StageDifficulty::Hard) != 0;
    At("switchDiff").SetVisible(hasHard);
    At("switchDiff").SetPage(difficulty);
    // Index 0 means that the scene shows no chapter; the button then keeps its former texts.
    if (const int index = The<ChapterMap>().Scene().ChapterIndex()) { // the chapter on the map, not always the newest
        const auto stages = GetDRChapterStageList(index, difficulty);
        const auto passed = std::count_if(stages.begin(), stages.end(),
                                          [&](const auto* stage) { return chapters.IsStagePassed(stage->Id); });
        At("chapterBtn.chapter").SetText(Text("text_name_chapter_" + std::to_string(index)));
        At("chapterBtn.stage").SetText(Format("{0} / {1}", int(passed), int(stages.size())));
    }
    BattleBtnStatu();
}

void MenuMainPanel::BattleBtnStatu()
{
    const auto& chapters = The<ChapterManager>();
    auto& map = The<ChapterMap>();
    // Tells whether the map shows the chapter of the next stage. If not, the button offers to move
    // the map there, as OnBeginBattle does.
    const bool isNewestChapter = map.CheckSceneChapterProgress();
    const int next = chapters.GetStageToPlay(map.GetSelectDiff());
    const int other = StageDifficulty::Other(map.GetSelectDiff());
    // The difficulty that still has stages when this one is finished, or 0. For example, with all
    // normal stages passed and a hard stage waiting, it holds the other difficulty; if that has
    // none either, it stays 0.
    const int leadsTo = next == 0 && IsUnlocked(Function::HardMode) && chapters.GetStageToPlay(other) ? other : 0;
    At("switchDiff").SetPage("leadsTo", leadsTo);
    Widget& button = At("beginBattle");
    // When nothing is left to play, `leadsTo` becomes the end of the text key, so a text is needed
    // for 0 and for each difficulty.
    button.At("title").SetText(next == 0         ? Text("text_main_prompt_Clearance_" + std::to_string(leadsTo))
                               : isNewestChapter ? Text("text_main_btn_startbattle_station") + "  " +
                                                       GetDRChapterStage(next).StageTitle
                                                 : Text("text_main_btn_nextchapter_chapter"));
    button.At("battle").SetText(
        Text(isNewestChapter ? "text_main_btn_startbattle" : "text_main_btn_nextchapter_next"));
    button.SetPage(isNewestChapter);
    Root().Parent()->SetPage("canBattle", next != 0);
    // With both difficulties finished, the tower's button takes the place of the battle button,
    // but only if the tower can be opened. Otherwise the battle button stays and reports the
    // clearance.
    const bool isOnlyTowerLeft = next == 0 && leadsTo == 0 && CanGoTo(Jump::TrialLand);
    At("tower").SetVisible(isOnlyTowerLeft);
    button.SetVisible(!isOnlyTowerLeft);
}

// A hand shows new players the button that starts a battle: during the guide, and after stage 1-5 until chapter 2 is
// passed.
void MenuMainPanel::ShowGuidFinger()
{
    const auto& guide = The<NewGuideManager>();
    const auto& chapters = The<ChapterManager>();
    const bool isEarly = The<SDKComponent>().GetInpSwitch() && guide.IsComplete(NewGuideId::Farewell) &&
                         chapters.IsStagePassed(Const::StageId::CHAPTER_SIMPLE_1_5) &&
                         !chapters.IsStagePassed(Const::StageId::CHAPTER_SIMPLE_2_5);
    // Without a stage to play, the hand stays hidden even if the guide asks for it.
    const bool isShown =
        chapters.GetStageToPlay(The<ChapterMap>().GetSelectDiff()) && (isEarly || guide.NeedsBattleHint());
    Widget& hand = At("Hand");
    // This runs four times per second, so starting the animation without the check would throw it
    // back to its beginning each time.
    if (isShown && !hand.IsPlaying("t1")) hand.Play("t1");
    hand.SetVisible(isShown);
}

// Places an invisible button over the supply box on the map.
void MenuMainPanel::ShowBoxButton()
{
    const auto* box = The<engine::World>().First<AdsBox>();
    const engine::Camera* camera = engine::Camera::Main();
    Widget& button = At("adsBox");
    button.SetVisible(box && camera && box->IsWaiting());
    // Stops here when there is no box or no camera, since both are dereferenced below.
    if (!button.IsVisible()) return;
    auto& gui = The<engine::Gui>();
    const Vec3 screenPosition = camera->ToScreen(box->Middle());
    // The point goes from the world to pixels, from pixels to interface units, and from there into
    // the coordinates of this panel.
    button.SetMiddle(gui.Root().PointIn(Root(), gui.FromPixels({screenPosition.X, screenPosition.Y})));
}

void MenuMainPanel::OnBeginBattle()
{
    auto& map = The<ChapterMap>();
    const int stage = The<ChapterManager>().GetStageToPlay(map.GetSelectDiff());
    if (stage == 0) return CommonUtility::FlyUIText(Text("text_main_prompt_Clearance"));
    // On another chapter the first press only moves the map; the battle needs a second press.
    if (!map.CheckSceneChapterProgress()) return map.MoveNextChapter();
    const DRChapterStage& row = GetDRChapterStage(stage);
    Fire(ClickReport{row.SdkReportIndex, Format("{0}难度：{1}", row.StageTitle, row.StageDifficulty), 1});
    PlayUISound(UISounds::Dismissed);
    OpenMenuReadyBattleForm(stage);
}

// A tap on a stage opens it, or shows why it cannot be played.
void MenuMainPanel::OnMapTap()
{
    constexpr float Reach = 48; // maximum distance between a tap and the stage's point, in interface units
    const auto& chapters = The<ChapterManager>();
    auto& map = The<ChapterMap>();
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return;
    const auto& gui = The<engine::Gui>();
    // Finger and stages are both converted to interface units, so Reach means the same at each
    // screen resolution.
    const Vec2 finger = gui.FromPixels(The<engine::Input>().PointerPosition());
    for (const DRChapterStage* stage : GetDRChapterStageList(map.Scene().ChapterIndex(), map.GetSelectDiff())) {
        const Vec3 screenPosition = camera->ToScreen(map.Scene().GetStagePos(stage->StageNumber));
        // The first stage within reach wins, in the order of the list, not the nearest one.
        if (Distance(gui.FromPixels({screenPosition.X, screenPosition.Y}), finger) > Reach) continue;
        // OnBeginBattle picks the stage itself, through GetStageToPlay, and the tapped id is not
        // handed over. It also repeats the check whether the map shows the right chapter.
        if (chapters.GetStageState(stage->Id) == StageState::Unlocked) return OnBeginBattle();
        PlayUISound(UISounds::Refused);
        return CommonUtility::FlyUIText(chapters.IsStagePassed(stage->Id)
                                            ? Text("text_main_prompt_passed", stage->StageTitle)
                                            : chapters.CheckStageUnlockStatus(stage->Id));
    }
}

void MenuMainPanel::DiffSwitch(int difficulty)
{
    PlayUISound(SidePageSound);
    // The sound has been played by now, so a press that changes nothing is still heard.
    if (difficulty == The<ChapterMap>().GetSelectDiff()) return;
    if (IsOn(&Test::TestComponent::IsCloseDifficultChapter)) return;
    if (difficulty == StageDifficulty::Hard && !IsUnlocked(Function::HardMode)) return;
    // The function is called while the clouds cover the screen.
    Fire(UICloudAnimEventArgs{UICloudAnimEventArgs::Close, [panel = Ref(&Root()), this, difficulty] {
                                  // Fired before the check of the panel: even if the lobby has
                                  // closed meanwhile, the clouds must open again, or they would go
                                  // on covering the screen.
                                  Fire(UICloudAnimEventArgs{UICloudAnimEventArgs::Open, {}});
                                  // `this` is a plain pointer, so it may only be used once the Ref
                                  // shows that the panel still exists.
                                  if (!panel) return;
                                  The<ChapterMap>().SwitchDiff(difficulty);
                                  Refresh();
                              }});
}

// ---- The bottom bar

void MenuBottomPanel::Bind()
{
    BindRedDot(RedDots::HeroTabTip, "role.tip"); // shown while the player can buy a hero for diamonds
    for (const Tab& tab : Tab::Bottom) {
        // A RedDot of 0 means that the tab has no mark, so its widget is hidden instead of bound.
        if (tab.Entry.RedDot)
            BindRedDot(tab.Entry.RedDot, std::string(tab.Name) + ".com.effect");
        else
            At(tab.Name).At("com").SetVisible(false);
        // Capturing `tab` by reference is fine because the table is static.
        BindClick(tab.Name, [this, &tab] {
            // Drops the position that an earlier link left, so a plain tap opens the shop without
            // it. The click on the diamonds calls OnTab directly and keeps its target.
            The<MallTarget>() = {};
            OnTab(tab.Panel());
        });
    }
}

void MenuBottomPanel::OnTab(MenuPanelIndexEnum panel)
{
    const Tab& tab = Tab::Bottom[size_t(panel)];
    if (tab.Report) Fire(ClickReport{tab.Report, tab.ReportName, 1});
    // The current tab counts as open without asking its entry again.
    const bool isCurrent = panel == m_CurrentPanel, isOpen = isCurrent || tab.Entry.IsAvailable();
    // Another tap on the current tab is ignored, except on the battle tab, which still plays its
    // sound and then stops below.
    if (isCurrent && panel != MenuPanelIndexEnum::MenuMain) return;
    PlayUISound(isOpen ? tab.Entry.Sound : UISounds::Refused);
    if (isCurrent) return;
    // The unlock tip needs a locked function. If the form is missing, or the function is unlocked
    // but the shop is disabled, the general text appears instead.
    if (!isOpen)
        return CommonUtility::FlyUIText(The<engine::Forms>().Has(tab.Entry.Form) &&
                                                !IsUnlocked(*tab.Entry.RequiredFunction)
                                            ? GetUnlockTip(*tab.Entry.RequiredFunction)
                                            : Text("text_main_prompt_unlock"));
    // Must come before OpenPlane, which refreshes the bar and would otherwise draw the mark once
    // more.
    The<SeenTabs>().New.erase(&tab);
    OpenPlane(panel);
}

void MenuBottomPanel::RefreshBottomBtn()
{
    auto& seen = The<SeenTabs>();
    const bool isOnMap = m_CurrentPanel == MenuPanelIndexEnum::MenuMain; // true: newly unlocked buttons are marked
    for (const Tab& tab : Tab::Bottom) {
        const bool isOpen = tab.Entry.IsAvailable();
        // `second` is true only when the tab was not in the set before. A tab unlocked between two
        // refreshes therefore enters New once, and not again after it was pressed.
        if (isOpen && seen.Open.insert(&tab).second && seen.IsInitialized) seen.New.insert(&tab);
        Widget& button = At(tab.Name);
        // Page 0 is locked and 1 is open. The current tab is left out because OpenPlane gives it
        // page 2.
        if (tab.Panel() != m_CurrentPanel) button.SetPage(isOpen);
        button.SetPage("isNew", isOnMap && seen.New.contains(&tab));
        const bool isLocked = tab.Entry.RequiredFunction && !IsUnlocked(*tab.Entry.RequiredFunction);
        button.At("opens").SetText(isLocked ? GetUnlockLabel(*tab.Entry.RequiredFunction) : "");
    }
    seen.IsInitialized = true;
}

Widget* MenuBottomPanel::GetBtnByFunctionId(FunctionEnum function) const
{
    for (const Tab& tab : Tab::Bottom) {
        // None is excluded because the battle tab carries it, and a search for None would return
        // that button.
        if (function != FunctionEnum::None && tab.Function == function) return &At(tab.Name);
    }
    return nullptr;
}

void MenuBottomPanel::OpenPlane(MenuPanelIndexEnum panel)
{
    const bool isOnMap = m_IsShown && m_CurrentPanel == MenuPanelIndexEnum::MenuMain;
    // If the map is already open, do not close it: a link may have switched it to the hard stages.
    if (!isOnMap || panel != m_CurrentPanel) ClosePlane();
    for (const Tab& tab : Tab::Bottom) {
        if (tab.Panel() != panel) continue;
        const bool isMain = tab.Entry.Form == UIFormId::Undefined; // the main panel has no form of its own
        // Falls back to the main panel. This cannot recurse further, because the main tab has no
        // form to look for.
        if (!isMain && !The<engine::Forms>().Has(tab.Entry.Form)) return OpenPlane(MenuPanelIndexEnum::MenuMain);
        // Set before the refresh, which reads it to spare the current tab and to decide whether
        // new tabs are marked.
        m_CurrentPanel = panel;
        m_IsShown = true;
        RefreshBottomBtn();
        At(tab.Name).SetPage(2);
        Root().Parent()->SetPage("SwitchPanel", panel == MenuPanelIndexEnum::MenuMain);
        if (isMain)
            m_Main->Open();
        else
            The<engine::Forms>().Open(tab.Entry.Form);
    }
}

void MenuBottomPanel::ClosePlane()
{
    // Makes a second call harmless: switching tabs and closing the lobby both come here, and the
    // panel is closed only once.
    if (!std::exchange(m_IsShown, false)) return;
    for (const Tab& tab : Tab::Bottom) {
        if (tab.Panel() != m_CurrentPanel) continue;
        if (tab.Entry.Form == UIFormId::Undefined)
            m_Main->Close();
        else
            The<engine::Forms>().Close(tab.Entry.Form);
    }
}

// ---- The form

void MenuForm::Bind()
{
    m_Main = &Panel<MenuMainPanel>("main");
    m_Bottom = &Panel<MenuBottomPanel>("bottomCom");
    // Has to happen before the first OpenPlane, which calls the main panel through this link.
    m_Bottom->SetMain(*m_Main);
    m_Main->OnDiamondsClick = [this] { // opens the shop at the diamonds
        // The same position that GoTo uses for Jump::DiamondShop. OnTab then applies the usual
        // lock check and report.
        The<MallTarget>() = {3, 0};
        m_Bottom->OnTab(MenuPanelIndexEnum::Mall);
    };
    Every(0.1f, [this] { AnnounceLevel(); }); // a timer, because Update pauses while a page covers the lobby
    On<UpdateMenuUnlock>([this] {
        m_Bottom->RefreshBottomBtn();
        m_Main->Invalidate();
    });
}

// Announces the next of the player's new levels, also over pages that cover the lobby. False: no new level is left.
bool MenuForm::AnnounceLevel()
{
    auto& forms = The<engine::Forms>();
    // Counts a page that is open or still loading as an announcement in progress. If levels 5 and
    // 6 arrive together, 6 waits in the queue until the page for 5 has closed.
    if (forms.Find(UIFormId::PlayerUpgradeTipsForm) || forms.IsPending(UIFormId::PlayerUpgradeTipsForm)) return true;
    auto& levels = The<PlayerManager>().VoPlayerUpgradeTipData;
    if (levels.empty()) return false;
    forms.Open(UIFormId::PlayerUpgradeTipsForm, levels.front());
    levels.pop_front();
    return true;
}

void MenuForm::Update(float, float)
{
    // The guide gets its turn only when no level is being announced, so the two do not cover each
    // other.
    if (!AnnounceLevel()) The<NewGuideManager>().CheckGuide();
}

void MenuForm::OnOpened()
{
    CurrentMenuPanel.SetHandler(m_Scope, [this] { return CurrentPanel(); });
    // Null if the form was opened without a page; the map is shown then. GoTo passes the tab it
    // wants.
    const auto* page = Data<MenuPanelIndexEnum>();
    m_Bottom->OpenPlane(page ? *page : MenuPanelIndexEnum::MenuMain);
    CheckPopWindow();
    AnnounceLevel(); // called last, so that the page with the new level is above the other pages
}

// Opens pages that open automatically, unless the guide has a step to show.
void MenuForm::CheckPopWindow()
{
    auto& guide = The<NewGuideManager>();
    // Determined once, before the loop: steps completed below do not release pages that wait for
    // the guide during this opening.
    const bool isGuideDue = guide.FindCanGuideId() > 0;
    // Step 0 stands for no step. With the guide switched off, steps count as over, so none is
    // completed.
    const auto isOver = [&guide](int step) { return step == 0 || !guide.IsEnableGuide() || guide.IsComplete(step); };
    auto& settings = The<engine::Settings>();
    const bool isResumed = settings.Get(Constant::Setting::IsLobbyResumed, false); // true after a change of language
    if (isResumed) {
        // Cleared and saved straight away, so it affects only this one opening of the lobby.
        settings.Set(Constant::Setting::IsLobbyResumed, false);
        settings.Save();
    }
    for (const LobbyEntry& entry : The<LobbyEntries>().All()) {
        if (entry.Slot != LobbySlot::OpensWithLobby || (entry.WaitsForGuide && isGuideDue)) continue;
        if (isResumed && entry.OncePerRunKey) {
            // Marks the page as already seen, so that it does not appear again after the change of
            // language. Entries without a key carry on as usual.
            The<engine::Values>().Set(entry.OncePerRunKey, true);
            continue;
        }
        // Checked apart from IsAvailable, because the unlock step must be completed even if
        // another condition keeps the page from opening.
        if (entry.RequiredFunction && !IsUnlocked(*entry.RequiredFunction)) continue;
        if (!isOver(entry.UnlockStep)) guide.CompleteGuide(entry.UnlockStep);
        if (entry.IsAvailable())
            entry.Open();
        else if (!isOver(entry.SeenStep))
            guide.CompleteGuide(entry.SeenStep); // do not let the guide wait for a page that does not open
    }
}

// The form of a tab is separate from this one and has to be closed along with the lobby.
void MenuForm::OnClosed() { m_Bottom->ClosePlane(); }

}
