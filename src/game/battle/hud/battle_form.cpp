/*
 * Drives the main screen of a battle: binds its panels and buttons, sets them up on opening and
 * refreshes the enemy count, the head bars and the stick in Update. The form keeps pointers only
 * to the head bars and the stick, which it redraws from the state of the managers; the other
 * panels are only bound here. Game speed and click effect are global, so OnOpened changes them and
 * OnClosed must put them back.
 */
#include "game/battle/hud/battle_form.h"

#include "engine/base/clock.h"
#include "engine/gui/gui.h"
#include "engine/input/input.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/battle/enemies/enemy_data.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/battle/hud/battle_form_data.h"
#include "game/battle/hud/boss_panels.h"
#include "game/battle/hud/guide_panel.h"
#include "game/battle/hud/head_bars_view.h"
#include "game/battle/hud/mode_panels.h"
#include "game/battle/hud/report_panel.h"
#include "game/battle/hud/skill_panel.h"
#include "game/battle/hud/speed_panel.h"
#include "game/battle/hud_events.h"
#include "game/battle/queries.h"
#include "game/core/asset_ids.h"
#include "game/core/form_ids.h"
#include "game/core/guide_events.h"
#include "game/core/input_manager.h"
#include "game/core/queries.h"
#include "game/core/test_component.h"
#include "game/ui/screen_click_effect.h"

namespace game {

constexpr UISoundId PauseSound = 20001;

void BattleForm::Bind()
{
    m_Heads = &Panel<HeadBarsView>("heads");
    Panel<BattleFormBossInfoPanel>("bossInfoPanel");
    Panel<BattleFormRoleItemPanel>("roleItemPanel");
    Panel<BattleFormSpiderPanel>("panelSpiderProgress");
    Panel<BattleFormPauseTimerItemPanel>("time_pause_timer");
    Panel<BattleFormSpeedUpPanel>("btnUpSpeed");
    Panel<BattleFormPointGuidePanel>("pointParent");
    Panel<BattleFormBossPopupBubble>("BossPopupBubble");
    Panel<BattleFormComposeSign>("ComposeSign");
    Panel<BattleFormMiniGunPanel>("miniGunPanel");
    Panel<BattleFormMonsterNewTipsPanel>("MonsterIcon");
    Panel<BattleFormBattleReportPanel>("battleReportPanel");
    Panel<BattleFormDistancePanel>("distancePanel");
    m_Stick = &At("stick").Add("Start/Stick");

    BindClick("btnPause", PauseSound, [this] { OpenPause(); });
    BindClick("ShowCreateBtn", [this] { ShowTestArea(!At("MonsterId").IsVisible()); });
    BindClick("CreateBtn", [this] {
        auto enemy = std::make_shared<EnemyData>(engine::ToInt(At("MonsterId").Text()));
        enemy->Name = Format("TestMonster_{0}", enemy->TypeId);
        Fire(BattleEnemyCreateRequestEventArgs{std::move(enemy), true});
        Fire(BattleEnemyTargetNumUpdateRequestEventArgs{1});
    });
    // Toggles between normal speed and the VIP speed: with a bonus of 2, a click at 2 selects 1,
    // and a click at another speed selects 2.
    BindClick("SpeedUpBtn", [] { The<BattleManager>().UI().SelectSpeed(IsSpeedUp() ? 1 : VipBonus_SpeedUp()); });
    On<BattleUIRolePoisoningResponseEventArgs>(
        [this](const auto& event) { At("poison").Play(event.IsActive ? "show" : "hide"); });
    On<UIShowBossWarningFormEventArgs>([this](const UIShowBossWarningFormEventArgs& event) {
        if (event.Type == 0) At("panelTargetNumber").SetVisible(false); // the boss's HP bar replaces this number
    });
}

void BattleForm::OnOpened()
{
    // No real count equals -1, so the first Update writes the number, and the test for a count
    // above 0 keeps the "more" animation from playing then.
    m_MonsterNumber = -1;
    The<ScreenClickEffectComponent>().EnableClickEffect(false); // touches steer the hero during a battle
    // The enum value serves as the page index, so the modes and the pages of the form must keep
    // the same order.
    Root().SetPage(int(The<BattleManager>().CurrentBattleMode()));
    At("panelTargetNumber").SetVisible(true);
    At("btnPause").SetVisible(!IsGuideOn() || IsGuideComplete(NewGuideId::PASS_1_1)); // no pause in the first fight
    At("ShowCreateBtn").SetVisible(The<Test::TestComponent>().IsTestData);
    ShowTestArea(false);
    At("poison").SetAlpha(0);
    const float vipSpeed = VipBonus_SpeedUp();
    At("SpeedUpBtn").SetVisible(vipSpeed > 0);
    At("SpeedUpBtn.speedUpTxt").SetText(Format("x{0}", vipSpeed));
    const float selected = The<BattleManager>().UI().SelectedSpeed();
    // A speed that the player has selected wins over the VIP speed; with neither, the clock keeps
    // its setting.
    if (selected > 0 || vipSpeed > 0) The<engine::Clock>().SetSpeed(selected > 0 ? selected : vipSpeed);
}

// Shows or hides the fields with which developers create any enemy by its id.
void BattleForm::ShowTestArea(bool isShown)
{
    for (const char* part : {"MonsterId", "CreateBtn"}) At(part).SetVisible(isShown);
}

bool BattleForm::IsSpeedUp() { return The<engine::Clock>().SpeedSetting() == VipBonus_SpeedUp(); }

void BattleForm::Update(float, float)
{
    const int remaining = The<BattleManager>().UI().LeftEnemyNumber();
    if (remaining != m_MonsterNumber) {
        // Plays only when enemies join a count that was above 0: 5 to 8 plays it, 0 to 5 does not,
        // nor does a falling count.
        if (m_MonsterNumber > 0 && remaining > m_MonsterNumber) At("panelTargetNumber").Play("more");
        At("panelTargetNumber.amount").SetText(std::to_string(m_MonsterNumber = remaining));
    }
    At("SpeedUpBtn").SetPage(IsSpeedUp() ? 0 : 1);
    // The player cannot steer the heroes while another window is in front.
    if (!The<engine::Input>().HasFocus() && The<engine::Gui>().CanTouch(At("btnPause"))) OpenPause();
    m_Heads->Draw(The<BattleManager>().UI().Heads());
    ShowStick();
}

void BattleForm::ShowStick()
{
    const engine::Joystick& stick = The<InputManager>().Stick();
    const RoleBase* leader = The<BattleManager>().GetMainRole();
    const auto position = leader ? The<engine::Gui>().FromWorld(leader->Object().Position()) : std::nullopt;
    engine::Widget& arrow = At("leaderArrow");
    // There is no position without a leader, or when FromWorld finds no point for him; the arrow
    // is then hidden instead of staying at an old place.
    arrow.SetVisible(position && The<InputManager>().IsArrowShown());
    if (position) {
        arrow.SetMiddle(*position);
        arrow.SetRotation(-90 - The<InputManager>().ArrowAngle());
    }
    m_Stick->SetVisible(stick.IsHeld() && The<InputManager>().InputMode() == InputManager::Dynamic);
    if (!m_Stick->IsVisible()) return;
    const auto& gui = The<engine::Gui>();
    const Vec2 middle = gui.FromPixels(stick.Centre()), knob = gui.FromPixels(stick.Knob());
    m_Stick->SetMiddle(middle);
    // The knob is a child of the stick, so its place counts from the stick's corner: with the
    // middle at (300, 900), the knob at (340, 880) and a stick of 200 by 200, it becomes (140,
    // 80).
    m_Stick->At("Knob").SetMiddle(knob - middle + Vec2{m_Stick->Width(), m_Stick->Height()} * 0.5f);
}

// Both the button and the loss of focus lead here. Once the battle is decided it does nothing, so
// the player cannot give up a battle that already has a result. The battle's mode chooses which
// pause page opens.
void BattleForm::OpenPause()
{
    if (The<BattleManager>().IsBattleFinish()) return;
    The<engine::Forms>().Open(The<BattleManager>().Battle().PauseFormId(), PauseFormData{[] {
                                  Fire(ResetGuide{});
                                  The<BattleManager>().BattleFinish(BattleFinishResultEnum::GIVE_UP);
                              }});
}

void BattleForm::OnClosed()
{
    The<engine::Clock>().SetSpeed(1);
    The<ScreenClickEffectComponent>().EnableClickEffect(true);
}

std::any BattleForm::Sample() { return BattleFormData{{1011, 1}}; }

}
