#include "game/battle/hud/boss_panels.h"

#include "engine/app/forms.h"
#include "engine/app/settings.h"
#include "engine/app/texts.h"
#include "engine/gui/gui.h"
#include "engine/gui/tweens.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/searches.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/hud/battle_form_data.h"
#include "game/battle/hud/hp_controller.h"
#include "game/battle/hud_events.h"
#include "game/battle/population/role_events.h"
#include "game/battle/queries.h"
#include "game/core/form_ids.h"
#include "game/core/setting_keys.h"
#include "game/meta/items/monster_utility.h"
#include "game/save/views/pictures.h"

namespace game {

namespace {
constexpr const char* m_HpColor[] = {"#000000", "#bd253e", "#bf7b39", "#459a3c", "#4266b0", "#8d42b0"};
}

void BattleFormBossInfoPanel::Bind()
{
    On<UIShowBossWarningFormEventArgs>([this](const UIShowBossWarningFormEventArgs& event) {
        if (event.Type == 0) {
            SetVisible(true);
            At("bossIcon.icon").SetPicture(Pictures::Monster(event.MonsterId));
            At("bossName").SetText(engine::Text(Format("text_name_monster_{0}", event.MonsterId)));
        }
        The<engine::Forms>().Open(UIFormId::BossWarningForm, BossWarningFormData{event.Type, event.MonsterId});
    });
    On<BattleBossHpUptadeEventArgs>([this](const BattleBossHpUptadeEventArgs& event) {
        if (!MonsterUtility::IsBoss(event.BossId)) return;
        const bool isHealing = m_Healing.IsPlaying();
        m_Healing.Kill();
        const int from = std::exchange(m_CurrentHp, event.Hp);
        if (!event.IsAddHp) {
            if (isHealing) SetBossHp(from, event.MaxHp, true); // end the healing animation at its final value
            return SetBossHp(event.Hp, event.MaxHp, false);
        }
        m_Healing = engine::TweenTo(
                        m_Scope, [from] { return from; },
                        [this, max = event.MaxHp](int hp) { SetBossHp(hp, max, true); }, event.Hp, 1.f)
                        .RealTime();
    });
}

void BattleFormBossInfoPanel::OnOpened() { SetVisible(false); }

void BattleFormBossInfoPanel::SetBossHp(int hp, int maxHp, bool isAddHp)
{
    const BossLayers layers = BossLayers::Of(hp, maxHp);
    Widget &front = At("bossHp.hp1"), &behind = At("bossHp.hp0"), &light = At("bossHp.hplight");
    const float x = -front.Width() * layers.Lost;
    front.SetColor(m_HpColor[layers.Remaining]);
    front.SetX(x);
    m_HpTween.Kill();
    if (isAddHp) {
        light.SetX(x); // healing moves the light bar at once, losses move it slowly
    } else {
        if (x > light.X()) light.SetX(0); // a new layer of HP has begun: its light bar starts full
        m_HpTween = engine::MoveXTo(m_Scope, light, x, 0.5f);
    }
    behind.SetVisible(layers.Remaining > 0);
    if (layers.Remaining > 0) behind.SetColor(m_HpColor[layers.Remaining - 1]);
    At("hpNum").SetText(Format("x{0}", layers.Remaining));
}

// ---- Speech bubbles and portraits

// Places a bubble above an object, left of the skill cards. Hides it if the object is behind the camera.
static void PlaceAbove(Widget& words, const engine::SceneObject& object, float metres)
{
    // Interface units that stay free on the screen: left (Edge), right (Skills), above and below (Bars).
    constexpr float Edge = 12, Skills = 215, Bars = 120;
    const auto at = The<engine::Gui>().FromWorld(object.Position() + Vec3{0, metres, 0});
    words.SetVisible(at.has_value());
    if (!at) return;
    const Widget& screen = *words.Parent();
    words.SetX(std::clamp(at->X - words.Width() / 2, Edge, screen.Width() - Skills - words.Width()));
    words.SetY(std::clamp(at->Y - words.Height(), Bars, screen.Height() - Bars - words.Height()));
}

void BattleFormBossPopupBubble::Bind()
{
    On<BattleFormBossPopupBubbleArgs>([this](const BattleFormBossPopupBubbleArgs& event) {
        BossTransform = event.BossTransform;
        At("BossTxt").SetText(event.BossText);
        Root().SetPage(At("BossTxt").LetterCount() < 14 ? 0 : 1);
        TimeCount = 0;
        SetVisible(true);
    });
}

void BattleFormBossPopupBubble::Update(float elapsed, float)
{
    constexpr float HideTime = 6, Above = 2.5f; // seconds until the bubble disappears; metres above the boss
    TimeCount += elapsed;
    if (TimeCount > HideTime) return SetVisible(false);
    if (BossTransform) PlaceAbove(Root(), *BossTransform, Above);
}

void BattleFormComposeSign::Bind()
{
    On<BattleComposeSignEventArgs>(
        [this](const BattleComposeSignEventArgs& event) { m_Friends.push_back(event.Friend); });
    On<BattleGearSignEventArgs>([this](const BattleGearSignEventArgs& event) { m_Gear = event.Gear; });
    On<BattleRoleComposeRequestEventArgs>([this](const auto&) {
        if (HasLearntMerging()) return;
        auto& settings = The<engine::Settings>();
        settings.Set(Constant::Setting::MergedTimes, settings.Get(Constant::Setting::MergedTimes, 0) + 1);
        settings.Save();
    });
}

bool BattleFormComposeSign::HasLearntMerging() const
{
    return The<engine::Settings>().Get(Constant::Setting::MergedTimes, 0) >= 3;
}

void BattleFormComposeSign::Update(float, float)
{
    constexpr float Above = 2.6f; // metres from the speaker's feet up to the speech bubble
    std::erase(m_Friends, nullptr);
    if (HasLearntMerging()) m_Friends.clear();
    const Ref<SceneEntity> speaker = m_Gear ? m_Gear : NearestOf(m_Friends, The<BattleManager>().TeamPosition());
    if (!speaker) return SetVisible(false);
    Root().SetPage(m_Gear ? 1 : 0);
    PlaceAbove(Root(), speaker->Object(), Above);
    auto& gui = The<engine::Gui>();
    const auto feet = gui.FromWorld(speaker->Object().Position());
    const Vec2 screen{gui.Root().Width(), gui.Root().Height()};
    constexpr float Edge = 12; // interface units; if the speaker is farther left of the bubble, the bubble is hidden
    const float begin = Root().X() - Edge;
    const float end = m_Gear ? screen.X : std::min(screen.X, Root().X() + Root().Width());
    // Hides the speech bubble if its speaker (a recruit or a gear) is outside the screen, where a marker shows the
    // direction, or beside the bubble. Exception: a gear may be to the right of the bubble, because the skill cards
    // that cover it become transparent.
    SetVisible(feet && feet->X > begin && feet->X < end && feet->Y > 0 && feet->Y < screen.Y);
    if (!feet) return;
    Widget& pointer = At("pointer"); // the bubble's pointer, as near to the speaker as possible
    constexpr float Corner = 26;
    pointer.SetX(
        std::clamp(feet->X - Root().X() - pointer.Width() / 2, Corner, Root().Width() - Corner - pointer.Width()));
}

Routine BattleFormMonsterNewTipsPanel::Show(int monsterId)
{
    constexpr float Opening = 0.5f, Reading = 10; // seconds before the portrait appears, seconds that it is visible
    SetVisible(false);                            // hides the portrait of an earlier elite
    co_await RealSeconds{Opening};
    while (The<engine::Forms>().Find(UIFormId::BossWarningForm)) co_await NextFrame{};
    At("monster_icon").SetPicture(Pictures::Monster(monsterId));
    SetVisible(true);
    Root().Play("t0");
    co_await RealSeconds{Reading};
    SetVisible(false);
}

void BattleFormMonsterNewTipsPanel::Bind()
{
    On<UIShowBossWarningFormEventArgs>([this](const UIShowBossWarningFormEventArgs& event) {
        if (event.Type != BossWarning::Elite || IsCheckShowMonster(event.MonsterId)) return;
        m_PortraitScope.Begin();
        m_PortraitScope.Run([this, monster = event.MonsterId] { return Show(monster); });
    });
}

}
