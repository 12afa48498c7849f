#include "game/battle/finish/finish_form.h"

#include "engine/app/settings.h"
#include "engine/app/texts.h"
#include "engine/base/clock.h"
#include "engine/gui/gui.h"
#include "engine/gui/tweens.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/finish/finish_data.h"
#include "game/battle/hud/battle_ui_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/core/asset_ids.h"
#include "game/core/chosen_battle.h"
#include "game/core/enums/items.h"
#include "game/core/enums/states.h"
#include "game/core/form_ids.h"
#include "game/core/queries.h"
#include "game/core/scene_events.h"
#include "game/core/setting_keys.h"
#include "game/core/setting_manager.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/lobby_entry.h"
#include "game/lobby/mode_rules.h"
#include "game/lobby/substitutes.h"
#include "game/meta/function_unlock.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/items/prop_item.h"
#include "game/meta/mall/permanent_manager.h"
#include "game/meta/mall/vip_manager.h"
#include "game/meta/recruit/recruit_data.h"
#include "game/sdk/reports.h"
#include "game/sdk/sdk_component.h"

namespace game {

constexpr UISoundId DefeatSound = 20400;
constexpr UISoundId ExperienceSound = 20401;
constexpr UISoundId LevelSound = 20402;
constexpr UISoundId VictorySound = 20500;

using engine::Text;

// ---- Suggestions after a defeat

namespace {
struct FormSkipInfo {
    FailTitleType FailTitle;
    FormSkipTargetType TargetType;
    const char *Title, *Icon;
};
constexpr FormSkipInfo AllSuggestions[] = {
    {FailTitleType::UpLevel, FormSkipTargetType::SkipRoleForm, "text_battle_3_improve_rolelv", "icon_dj"},
    {FailTitleType::UpStar, FormSkipTargetType::SkipRoleForm, "text_battle_3_improve_rolestar", "icon_dj"},
    {FailTitleType::UpSkill, FormSkipTargetType::SkipRoleForm, "text_battle_3_improve_roleskill", "icon_dj"},
    {FailTitleType::WeaponUpLevel, FormSkipTargetType::SkipRoleForm, "text_battle_3_improve_weaponlv", "icon_dj"},
    {FailTitleType::WeaponUpStar, FormSkipTargetType::SkipRoleForm, "text_battle_3_improve_weaponstar", "icon_xj"},
    {FailTitleType::GetRelic, FormSkipTargetType::SkipMenuReadyBattleForm, "text_battle_3_changeteam", "icon_zr"},
};
constexpr const FormSkipInfo& ChangeTeam = AllSuggestions[5];
}

static std::vector<int> HeroesInTeams()
{
    std::vector<int> heroes;
    for (const VONewRoleInfo& role : The<NewRoleManager>().GetAllInTeamRoleInfoList()) heroes.push_back(role.RoleId);
    return heroes;
}

namespace {
// The team that lost, and what can make it stronger. In a battle of two teams, the other team is ignored.
struct BeatenTeam {
    std::vector<int> Fighters, Others; // Fighters: own heroes; Others: heroes of other teams who may join this team
    std::vector<int> Teams;

    explicit BeatenTeam(const FinishedBattle& battle)
    {
        auto& heroes = The<NewRoleManager>();
        for (const auto& hero : The<BattleManager>().BattleRoleGroup().InitRoleList()) {
            if (heroes.IsRoleUnLock(hero->RoleId)) Fighters.push_back(hero->RoleId);
        }
        const ModeRules& rules = GetModeRules(battle.Mode);
        for (const int team : rules.TeamsOf(battle.Stage)) {
            if (!Fighters.empty() && !heroes.IsInTeam(Fighters.front(), team)) continue;
            Teams.push_back(team);
            for (const VONewRoleInfo& hero : heroes.GetAllInTeamRoleInfoList()) {
                if (rules.CanJoin(hero, team)) Others.push_back(hero.RoleId);
            }
        }
    }
    // Returns the hero who gains the most power by this advice; prefers heroes who fought. 0: the advice helps no
    // hero of this team.
    int FindBestHero(FailTitleType advice) const
    {
        const int hero = FindHeroToUpgrade(advice, Fighters);
        return hero != 0 ? hero : FindHeroToUpgrade(advice, Others);
    }
    // Returns the hero whose page opens for this advice. If the advice cannot strengthen any hero of this team,
    // returns the first fighter, whose page shows what an upgrade needs.
    int FindHeroToShow(FailTitleType advice) const
    {
        const int hero = FindBestHero(advice);
        return hero != 0 || Fighters.empty() ? hero : Fighters.front();
    }
};
}

namespace {
// What the page advises after a defeat.
struct Advice {
    BeatenTeam Beaten;
    std::vector<FormSkipInfo> Suggestions; // up to three
    std::string TeamHint;                  // which hero to take along or to leave at home; "": the team was good
    bool CanGrow = false;                  // true: one of Suggestions can upgrade a hero for the beaten team

    explicit Advice(const FinishedBattle& battle) : Beaten(battle)
    {
        if (const auto burden = FindWeakeningHero(battle.Mode, Beaten.Teams))
            TeamHint = Text("text_defeat_hint_gun", burden->RoleName);
        else if (const auto reserve = FindSubstitutes(battle.Mode, battle.Stage, Beaten.Teams); !reserve.empty())
            TeamHint = Text("text_defeat_hint_team", reserve.front().RoleName);
        const std::vector<int> heroes = HeroesInTeams();
        for (const FormSkipInfo& info : AllSuggestions) {
            // GetRelic stands for the suggestion to change the team, which is useful even if no hero can be upgraded.
            const bool isTeam = info.FailTitle == FailTitleType::GetRelic;
            if (Suggestions.size() == 3 || (!isTeam && FindHeroToUpgrade(info.FailTitle, heroes) == 0)) continue;
            Suggestions.push_back(info);
            CanGrow |= !isTeam && Beaten.FindBestHero(info.FailTitle) != 0;
        }
    }
    std::string Hint(BattleModeEnum mode) const
    {
        return TeamHint.empty() ? Text(GetModeRules(mode).DefeatHint) : TeamHint;
    }
    // True: Daric says the hint, because no suggestion can strengthen the beaten team or because another team would
    // have been stronger. False: the hint is a line of text below the reason for the defeat.
    bool IsSaidByDaric() const { return !CanGrow || !TeamHint.empty(); }
};
}

void FinishFormDefeatTipsPanel::Show(const FinishedBattle& battle)
{
    const Advice advice(battle);
    const auto follow = [this, beaten = advice.Beaten](const FormSkipInfo& info) {
        PlayUISound(ExperienceSound);
        const bool isForHero = info.TargetType == FormSkipTargetType::SkipRoleForm;
        The<ChosenBattle>().AdvisedHero = isForHero ? beaten.FindHeroToShow(info.FailTitle) : 0;
        The<ChosenBattle>().IsWeaponAdvised =
            info.FailTitle == FailTitleType::WeaponUpLevel || info.FailTitle == FailTitleType::WeaponUpStar;
        The<ChosenBattle>().IsStarAdvised =
            info.FailTitle == FailTitleType::UpStar || info.FailTitle == FailTitleType::WeaponUpStar;
        Fire(BackToMenu{info.TargetType});
        CloseForm();
    };
    Widget& says = At("DaricSays");
    says.SetVisible(advice.IsSaidByDaric());
    says.SetPage("short", !advice.TeamHint.empty());
    says.SetTouchable(!advice.TeamHint.empty());
    // A tap on Daric's hint opens the team page, even if the list of suggestions does not contain ChangeTeam.
    says.OnClick([follow] { follow(ChangeTeam); });
    says.At("hint").SetText(advice.Hint(battle.Mode));
    FillList("List", advice.Suggestions, [&follow](Widget& cell, const FormSkipInfo& info) {
        cell.At("TipsText").SetText(Text(info.Title));
        cell.At("TipsIcon").SetPicture(std::string("Ui_FinishForm/") + info.Icon);
        cell.OnClick([follow, info] { follow(info); });
    });
}

// ---- The page

bool FinishForm::IsTower() const { return GetModeRules(m_Battle->Mode).RewardsDefeat; }

std::any FinishForm::Sample()
{
    return FinishFormData{BattleFinishResultEnum::MISSION_SUCESS, The<ChapterManager>().GetVOStageInfo(1051)};
}

void FinishForm::Bind()
{
    m_DefeatTips = &Panel<FinishFormDefeatTipsPanel>("DefeateTipsPanel");
    for (const char* button : {"ContinueBtn", "Receive"}) {
        BindClick(button, [this] { OnBtnContinueClick(); });
    }
    BindClick("DoubleRewardBtn", UISounds::Click, [this] { OnBtnDoubleClick(); });
    BindClick("ChallengeAgainButton", [this] { OnBtnChallengeAgainClick(); });
    BindClick("SkipBtn", UISounds::Click, [this] {
        const int difficulty = m_Battle->Stage.StageDifficulty;
        const char* word = difficulty == StageDifficulty::Normal ? "普通" : "困难";
        Fire(ClickReport{0, Format("{0}{1}关卡-{0}免广告图片", word, m_Battle->Stage.StageId), 1});
        The<PermanentManager>().OpenUiPermanentAdForm(difficulty);
    });
    OnSuccess<DBPermanentAdFreeGiftEvent>([this](const auto&) { // rewards can now be doubled without an advert
        ShowSkipBtnState();
        OnBtnDoubleClick();
    });

    Root().OnMotionCall("progress", [this] { ProgressAni(); });
    for (const char* firework : {"effect0", "effect1", "effect2"}) {
        Root().OnMotionCall(firework, [this, firework] { At(firework).PlayEffect(); });
    }
    Root().OnMotionCall("rewards", [this] { ShowRewards(); });
}

static bool IsCovered(engine::Widget& form) // true: an advert covers the form
{
    auto& gui = The<engine::Gui>();
    const engine::Widget* top = gui.WidgetAt(gui.MiddleOf(form));
    while (top && top->Parent()) top = top->Parent();
    return top && top != &form;
}

void FinishForm::OnOpened()
{
    const auto* data = Data<FinishFormData>();
    if (!data) return;
    m_IsExitBattle = m_IsReady = false;
    m_Battle = data->Battle ? data->Battle
                            : std::make_shared<FinishedBattle>(SettleBattle(data->FinishResult, data->StageInfo));
    m_DefeatTips->Show(*m_Battle);
    PlayUISound(IsVictory() ? VictorySound : DefeatSound);
    if (IsTower()) At("trialLandLayer").SetValues(m_Battle->Layer);
    Root().SetPage("trialLand", IsTower());
    Fire(BattleReport{m_Battle->Stage, m_Battle->Result});
    UpdateUI();
    BindAdvertAppearance("DoubleRewardBtn", [this] { return CanDouble(); },
                         {m_Battle->Mode, m_Battle->Stage.StageDifficulty});
    The<SettingManager>().SetGameSoundActive(false);

    const VOStageInfo& stage = m_Battle->Stage;
    if (stage.StageMode != DailyMissionType::NONE || GetDRChapterStage(stage.StageId).Interstitialswitch == 0)
        return PlayOpenAni();
    if (m_Battle->WhyLost.empty() || IsAdFree(stage.StageDifficulty)) return ShowAdvert();
    constexpr float Reading = 3; // seconds in which a player reads why the battle was lost, before the advert
    for (const char* later : {"hand", "def", "DefeateTipsPanel", "ContinueBtn", "ChallengeAgainButton"})
        At(later).SetAlpha(0); // PlayOpenAni shows them
    After(Reading, [this] { ShowAdvert(); });
}

void FinishForm::ShowAdvert()
{
    m_Scope.Run([this]() -> Routine { // starts the page's animation even if the advert never reports its end
        do co_await RealSeconds{5};
        while (IsCovered(Root()));
        PlayOpenAni();
    });
    The<SDKComponent>().ShowInterstitialAds(
        "结算插屏广告", m_Battle->Mode, m_Battle->Stage.StageDifficulty,
        [this, page = Ref<engine::Form>(this), battle = m_Battle](Outcome outcome, const std::string&) {
            if (outcome == Outcome::Done) The<engine::Settings>().Set(Constant::Setting::IsInterstitialShow, true);
            if (page && battle == m_Battle) PlayOpenAni();
        });
}

void FinishForm::OnOpenComplete()
{
    The<engine::Clock>().Pause();
    if (!Data<FinishFormData>()) return;
    WillAssignOpenForm(); // called now, because all features have handled the victory event
}
void FinishForm::OnClosed() { The<engine::Clock>().Resume(); }

void FinishForm::UpdateUI()
{
    const bool isDoubled = m_Battle->Stage.CanBeDoubled() && !IsTower();
    Root().SetPage("hasLeft", m_Battle->Result == BattleFinishResultEnum::GIVE_UP);
    enum { WonWithAdvert, Won, Lost, LostWithRewards = 4 };
    const int lost = m_Battle->Rewards.Items.empty() ? Lost : LostWithRewards;
    Root().SetPage("BattleResultCtrl", !IsVictory() ? lost : isDoubled ? WonWithAdvert : Won);
    const bool isStreet = m_Battle->Mode == BattleModeEnum::CHAPTER;
    At("title.vec").SetText(Text(isStreet ? "text_victory_title" : "text_victory_mission"));
    for (const char* later : {"VipTips", "Receive", "DoubleRewardBtn", "SkipBtn"}) At(later).SetVisible(false);
    // After a victory, ShowButtons shows it later. A lost tower run has ChallengeAgainButton instead.
    At("ContinueBtn").SetVisible(!IsVictory() && !IsTower());
    const bool countsKills = GetModeRules(m_Battle->Mode).CountsKills;
    const auto& hud = The<BattleManager>().UI();
    const int wanted = hud.GetTargetEnemyNumber(); // limits the shown kills: the last shot can kill more than needed
    At("ContentText").SetVisible(countsKills);
    At("ContentText").SetValues(std::min(hud.GetKilledEnemyNumber(), wanted), wanted);
    for (const auto& [line, text] : {std::pair{"WhyLost", m_Battle->WhyLost}, {"HowClose", m_Battle->HowClose}}) {
        At(line).SetVisible(!text.empty());
        At(line).SetText(text);
    }
    const Advice advice(*m_Battle);
    const bool isBeaten = !IsVictory() && m_Battle->Result != BattleFinishResultEnum::GIVE_UP;
    At("Hint").SetVisible(isBeaten && (lost == LostWithRewards || !advice.IsSaidByDaric()));
    At("Hint").SetText(advice.Hint(m_Battle->Mode));
    At("MoppingUpTips").SetVisible(countsKills && IsVictory());
    After(2, [this] { At("MoppingUpTips").SetVisible(false); });
    At("DoubleRewardBtn.title")
        .SetText(Text("text_battle_2_btn_2times") +
                 (DoublesBillsOnly(m_Battle->Stage) ? " [img=Icon_Prop/icon_item_1001]" : ""));
    At("RewardsPanel.RewardsList").SetCells(0); // filled by ShowRewards
    ArrangeRewards();
}

void FinishForm::ArrangeRewards()
{
    Root().SetPage("rows", m_Battle->Rewards.Items.size() > 4 ? 2 : 1); // with more than two rows the list scrolls
    float top = 0, bottom = Root().Height();
    for (const char* text : {"title", "def", "WhyLost", "trialLandLayer", "HowClose", "ContentText", "Hint"}) {
        const Widget& widget = At(text);
        if (widget.IsShown()) top = std::max(top, widget.PointIn(Root(), {0, widget.Height()}).Y);
    }
    for (const char* panel : {"RewardsPanel", "DefeateTipsPanel.DaricSays", "DefeateTipsPanel.BattleTipsText"}) {
        const Widget& widget = At(panel);
        if (widget.IsShown()) bottom = std::min(bottom, widget.PointIn(Root()).Y);
    }
    const auto& gui = The<engine::Gui>();
    Fire(FinishPageArranged{gui.ToPixels({0, bottom}), gui.ToPixels({Root().Width(), top})});
}

void FinishForm::ShowRewards()
{
    if (m_Battle->Rewards.Items.empty() && !IsVictory()) return;
    CellAnimation entrance = PopIn(0.2f);
    if (m_Battle->IsDoubled) // animate only the added cells: all other cells are already visible
        entrance.IsNewCell = [this](int cell) {
            return m_Battle->Rewards.Items[size_t(cell)].PropSituation == PropSituation::Added;
        };
    else
        entrance.OnDone = [this] { ShowButtons(); };
    ArrangeRewards();
    FillList<PropItem>("RewardsPanel.RewardsList", m_Battle->Rewards.Items, entrance);
}

void FinishForm::PlayOpenAni()
{
    if (std::exchange(m_IsReady, true)) return;
    if (!IsVictory()) return Root().Play("OpenAni_1");
    At("ExpPanel.ExpAddText").SetScale(0);
    At("ExpPanel.ExpProgress").SetAmount(0);
    At("ExpPanel.ExpNumText").SetText("");
    Root().Play("OpenAni_0");
}

// The bar fills once for each new level, then up to the player's current experience.
void FinishForm::ProgressAni()
{
    constexpr float min = 0.05f; // a shorter bar would not have a round end
    const VOPlayer player = The<PlayerManager>().GetPlayerInfo();
    const int upLevel = m_Battle->Rewards.UpLevel, before = player.PlayerLevel - upLevel;
    const float end = min + (1 - min) * float(player.PlayerExp) / float(std::max(player.PlayerExpMax, 1));
    int gain = 0;
    for (const VOUIItemInfo& item : m_Battle->Stage.RewardCommon) {
        if (item.ID == int(ItemIdEnum::PLAYER_EXP)) gain += item.Number;
    }
    const auto numbers = [max = player.PlayerExpMax](int experience) { return Format("{0}/{1}", experience, max); };
    Widget &level = At("ExpPanel.LevelText"), &bar = At("ExpPanel.ExpProgress"), &added = At("ExpPanel.ExpAddText");
    Widget& count = At("ExpPanel.ExpNumText");
    level.SetText(std::to_string(before));
    added.SetText("+" + std::to_string(gain));
    bar.SetAmount(min);
    if (gain == 0) {
        bar.SetAmount(end);
        level.SetText(std::to_string(player.PlayerLevel));
        added.SetScale(1);
        return count.SetText(numbers(player.PlayerExp));
    }

    engine::Sequence fill(m_Scope);
    for (int i = 0; i < upLevel; ++i) {
        fill.Wait(0.4f + 0.4f * float(i))
            .Add(engine::AmountTo(m_Scope, bar, 1, 0.4f))
            .Call([this, now = before + i + 1] {
                At("ExpPanel.LevelText").SetText(std::to_string(now));
                At("ExpPanel.ExpProgress").SetAmount(min);
                At("effect").PlayEffect();
            });
    }
    // The numbers belong to the new level, so they start to count when its bar does.
    fill.Wait(0.4f * float(upLevel)).Call([this, numbers, &count, experience = player.PlayerExp] {
        auto shown = std::make_shared<int>(0);
        engine::TweenTo(
            m_Scope, [shown] { return *shown; },
            [shown, numbers, &count](int value) { count.SetText(numbers(*shown = value)); }, experience, 0.3f)
            .RealTime()
            .Then([this] { engine::ScaleTo(m_Scope, At("ExpPanel.ExpAddText"), 1, 0.2f); });
    });
    fill.Add(engine::AmountTo(m_Scope, bar, end, 0.4f));
    fill.RealTime();
}

// Shows how to leave the page, once all rewards are visible: a player who taps early does not miss them.
void FinishForm::ShowButtons()
{
    if (IsVictory()) At("ContinueBtn").SetVisible(true);
    ShowDoubleBtn();
    ShowSkipBtnState();
}

// ---- Doubling the rewards

void FinishForm::ShowDoubleBtn()
{
    At("VipTips").SetVisible(m_Battle->Rewards.IsFreeAd);
    Widget& button = At("DoubleRewardBtn");
    if (m_Battle->Rewards.IsFreeAd) return At("Receive").SetVisible(true);
    button.SetVisible(true);
    button.Play("show", [this] { // then show the buttons that collect and double the rewards
        At("Receive").SetVisible(true);
        At("DoubleRewardBtn").Play("t3");
    });
}

bool FinishForm::CanDouble() const { return !m_IsExitBattle && !m_Battle->IsDoubled; }

// Doubles the battle's rewards once, after an advert. The player can leave the page before the advert ends.
void FinishForm::OnBtnDoubleClick()
{
    if (!CanDouble()) return;
    Widget& button = At("DoubleRewardBtn");
    button.Finish("show");
    button.SetVisible(false);
    AdvertTerms terms{m_Battle->Mode, m_Battle->Stage.StageDifficulty};
    terms.AcceptsTickets = terms.Mode != BattleModeEnum::CHAPTER || !IsAdFree(terms.Difficulty);
    const auto onAdvertEnd = [this, page = Ref<engine::Form>(this), battle = m_Battle](Outcome outcome) {
        const bool isShown = page && page->IsOpen() && battle == m_Battle;
        if (outcome == Outcome::Done && !std::exchange(battle->IsDoubled, true)) {
            GrantDouble(battle->Stage, battle->Rewards.Items);
            if (isShown) ShowDouble();
        }
        // Show DoubleRewardBtn again, because the player declined to use a ticket.
        if (outcome == Outcome::NotStarted && isShown && GetAdsTicketNum() > 0)
            At("DoubleRewardBtn").SetVisible(CanDouble());
    };
    WatchAdvert(
        "结算双倍奖励", [] { return true; }, onAdvertEnd, terms);
}

void FinishForm::ShowDouble()
{
    Root().Finish("OpenAni_0");
    for (const char* firework : {"effect0", "effect1", "effect2"}) At(firework).PlayEffect();
    ShowRewards();
}

// Offers to buy the removal of adverts to players who watch adverts for the double reward.
void FinishForm::ShowSkipBtnState()
{
    const int difficulty = m_Battle->Stage.StageDifficulty;
    const bool isAsked = IsVictory() && m_Battle->Mode == BattleModeEnum::CHAPTER && m_Battle->Stage.CanBeDoubled();
    auto& offer = The<PermanentManager>();
    bool isShown = isAsked && IsUnlocked(Function::PermanentAdFreeGift) && The<SDKComponent>().GetInpSwitch() &&
                   The<VipManager>().GetPlayerCurrentVipGrade() > 0 && !IsAdFree(difficulty);
    if (isShown) {
        offer.UpdatePermanentInfo(difficulty);
        isShown = !offer.Packs().empty();
    }
    At("SkipBtn").SetVisible(isShown);
}

// ---- Leaving the page

// Chooses the page that the lobby opens after this battle: the first in the stage's list that the player can use.
void FinishForm::WillAssignOpenForm()
{
    if (m_Battle->Mode != BattleModeEnum::CHAPTER || !The<SDKComponent>().GetInpSwitch()) return;
    const auto& wanted = GetDRChapterStage(m_Battle->Stage.StageId).WillOpenForms;
    const auto first = std::find_if(wanted.begin(), wanted.end(), [](const std::string& name) {
        const auto form = FormByName(name);
        const LobbyEntry* offer = form ? The<LobbyEntries>().Find(LobbySlot::AfterBattle, *form) : nullptr;
        return offer ? offer->IsAvailable() : form && The<engine::Forms>().Has(*form);
    });
    The<ChosenBattle>().FormSkipId = first == wanted.end() ? UIFormId::Undefined : *FormByName(*first);
}

void FinishForm::OnBtnContinueClick()
{
    if (!m_IsReady || std::exchange(m_IsExitBattle, true)) return;
    PlayUISound(UISounds::Click);
    const auto leave = [] { Fire(BackToMenu{}); };
    IsVictory() ? RevealHeroes(m_Battle->Rewards.Items, leave) : leave();
}

void FinishForm::OnBtnChallengeAgainClick()
{
    if (IsTower()) return OnBtnContinueClick(); // the tower's page starts the next run, if one is left today
    if (!m_IsReady || std::exchange(m_IsExitBattle, true)) return;
    PlayUISound(LevelSound);
    Fire(EnterBattleReport{m_Battle->Stage, true});
    Fire(Rechallenge{});
    Close();
}

}
