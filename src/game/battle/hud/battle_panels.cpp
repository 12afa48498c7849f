/*
 * Implements the smaller panels of the battle screen, which show the boss, the skills, the speed,
 * short messages and the way to places out of sight. Bind subscribes a panel to events or clicks,
 * Opened resets it for a new battle, and Update moves what must follow the game from frame to
 * frame. Cards and arrows are hidden and used again instead of being destroyed. Healing, notices
 * and damage banners run in real time, so the battle speed does not change their length.
 */
#include "game/battle/hud/battle_panels.h"

#include "engine/app/forms.h"
#include "engine/app/texts.h"
#include "engine/base/clock.h"
#include "engine/gui/gui.h"
#include "engine/gui/tweens.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/hud/battle_form_data.h"
#include "game/battle/hud/hp_controller.h"
#include "game/battle/population/role_events.h"
#include "game/battle/questions.h"
#include "game/battle/shown_events.h"
#include "game/core/form_ids.h"
#include "game/core/setting_manager.h"
#include "game/meta/items/monster_utility.h"
#include "game/save/views/pictures.h"

#include <algorithm>

namespace game {

using engine::Ease;

// ---- The boss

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
    // A new event first ends a running healing animation, or its later steps would overwrite the
    // newer HP. Healing then counts up for one second from the HP of the last event, for example
    // from 300 to 500, while damage is drawn at once.
    On<BattleBossHpUptadeEventArgs>([this](const BattleBossHpUptadeEventArgs& event) {
        if (!MonsterUtility::IsBoss(event.BossId)) return;
        m_Healing.Kill();
        const int from = std::exchange(m_CurrentHp, event.Hp);
        if (!event.IsAddHp) return SetBossHp(event.Hp, event.MaxHp, false);
        m_Healing = engine::To(
                        m_Scope, [from] { return from; },
                        [this, max = event.MaxHp](int hp) { SetBossHp(hp, max, true); }, event.Hp, 1.f)
                        .RealTime();
    });
}

void BattleFormBossInfoPanel::Opened() { SetVisible(false); }

void BattleFormBossInfoPanel::SetBossHp(int hp, int maxHp, bool isAddHp)
{
    const BossLayers layers = BossLayers::Of(hp, maxHp);
    Widget &front = At("bossHp.hp1"), &behind = At("bossHp.hp0"), &light = At("bossHp.hplight");
    const float x = -front.Width() * layers.Lost;
    front.SetColor(m_HpColor[layers.Full]);
    front.SetX(x);
    if (!isAddHp) {
        m_HpTween.Kill();
        // An x to the right of the light means a fuller bar than before: with the light at -190
        // and a new x of -20, it restarts at 0 and slides to -20.
        if (x > light.X()) light.SetX(0); // the next layer begins full
        m_HpTween = engine::MoveXTo(m_Scope, light, x, 0.5f);
    }
    // The strip behind takes the colour one step down in the table. At Full 0 there is no such
    // colour, because the index would be -1.
    behind.SetVisible(layers.Full > 0);
    if (layers.Full > 0) behind.SetColor(m_HpColor[layers.Full - 1]);
    At("hpNum").SetText(Format("x{0}", layers.Full));
}

// ---- Skills

void BattleFormRoleItemPanel::Bind()
{
    On<BattleRoleStartUseSkill2EventArgs>([this](const auto& event) { PlayCasterEffect(event.SkillId); });
}

void BattleFormRoleItemPanel::Opened()
{
    SetVisible(false);
    for (const RoleItem& one : m_RoleItemList) one.Item->SetVisible(false), m_ItemPool.push_back(one.Item);
    m_RoleItemList.clear();
    m_SkillCasting.clear();
    m_StackNum = -1;
}

BattleFormRoleItemPanel::RoleItem& BattleFormRoleItemPanel::ItemOf(const BattleUIRoleInfo& info)
{
    for (RoleItem& one : m_RoleItemList) {
        if (one.SkillId == info.SkillId) return one;
    }
    return m_RoleItemList.emplace_back(RoleItem{info.SkillId, 0, &TakeItem(info)});
}

// A pooled card still shows its last hero, so name, alpha and pictures are set anew. Position and
// visibility are left to the caller.
Widget& BattleFormRoleItemPanel::TakeItem(const BattleUIRoleInfo& info)
{
    if (m_ItemPool.empty()) m_ItemPool.push_back(&At("cards").Add("Battle/RoleItem"));
    Widget& item = *m_ItemPool.back();
    m_ItemPool.pop_back();
    item.SetName(Format("Item_{0}", info.roleId));
    item.SetAlpha(1);
    item.At("icon.RoleItemRoleIcon.icon").SetPicture(Pictures::RoleIcon(info.roleId));
    item.At("icon.SkillIcon").SetPicture(info.SkillIcon);
    return item;
}

void BattleFormRoleItemPanel::Update(float, float)
{
    The<BattleManager>().BattleRoleGroup().GetRoleActiveSkillStates(m_RoleInfos);
    SetVisible(!m_RoleInfos.empty());
    if (m_RoleInfos.empty()) return;
    std::erase_if(m_RoleItemList, [this](const RoleItem& one) {
        const auto isHis = [&](const auto& info) { return info.roleEntityId == one.RoleEntityId; };
        if (std::any_of(m_RoleInfos.begin(), m_RoleInfos.end(), isHis)) return false;
        one.Item->SetVisible(false);
        m_ItemPool.push_back(one.Item);
        return true;
    });
    const Widget &top = At("topPoint"), &bottom = At("bottomPoint");
    int ready = 0;
    for (const BattleUIRoleInfo& info : m_RoleInfos) {
        RoleItem& one = ItemOf(info);
        one.RoleEntityId = info.roleEntityId;
        // A cast skill stays marked until its charge falls below 0.1, which shows that the
        // cooldown has begun again. Until then its card is hidden and not counted as ready, since
        // CDPercent may still read 1 just after the cast.
        if (info.CDPercent < 0.1f) m_SkillCasting.erase(info.SkillId);
        const bool isCasting = m_SkillCasting.contains(info.SkillId);
        const float share = std::clamp(info.CDPercent, 0.f, 1.f);
        one.Item->SetVisible(!isCasting);
        // The card moves from bottomPoint to topPoint as it charges. Up to a share of 0.5 it is
        // grey and at half size, then it grows: 0.8 gives a scale of 0.65.
        one.Item->SetX(bottom.X() + (top.X() - bottom.X()) * share);
        one.Item->SetY(bottom.Y() + (top.Y() - bottom.Y()) * share);
        if (share < 0.99f) one.Item->SetScale(share <= 0.5f ? 0.5f : 0.5f + (share - 0.5f) * 0.5f);
        if (share < 0.99f) one.Item->SetGrey(share <= 0.5f);
        ready += info.CDPercent >= 1 && !isCasting;
    }
    // The number counts the ready cards beyond the first: 3 ready cards show 2, while 0 or 1 hides
    // it.
    if (std::exchange(m_StackNum, ready) == ready) return;
    At("stackNum").SetVisible(ready > 1);
    At("stackNum.numText").SetText(std::to_string(ready - 1));
}

// A separate card from the pool plays the cast at topPoint while the skill's own card is hidden.
// It is not in m_RoleItemList, so only the end of "t0" returns it to the pool. A skill that the
// last Update did not list plays nothing.
void BattleFormRoleItemPanel::PlayCasterEffect(int skillId)
{
    const auto info = std::find_if(m_RoleInfos.rbegin(), m_RoleInfos.rend(),
                                   [skillId](const auto& one) { return one.SkillId == skillId; });
    if (info == m_RoleInfos.rend()) return;
    Widget& flying = TakeItem(*info);
    flying.SetGrey(false);
    flying.SetX(At("topPoint").X());
    flying.SetY(At("topPoint").Y());
    flying.SetVisible(true);
    flying.At("effect").PlayEffect();
    flying.Play("t0", [this, &flying] {
        flying.SetVisible(false);
        m_ItemPool.push_back(&flying);
    });
    m_SkillCasting.insert(skillId);
}

// ---- Speed

namespace {
constexpr float Multiples[] = {1, 1.5f, 2};
}

void BattleFormSpeedUpPanel::Bind()
{
    // Each click goes one step on and wraps round: 1, 1.5, 2, then 1 again. The choice is stored,
    // so that Opened can restore it.
    Click("", 10001, [this] {
        m_SpeedUpState = (m_SpeedUpState + 1) % int(std::size(Multiples));
        const float multiple = Multiples[m_SpeedUpState];
        The<SettingManager>().SetBattleSpeedMultiple(multiple);
        Apply(multiple);
    });
}

void BattleFormSpeedUpPanel::Opened()
{
    const float stored = The<SettingManager>().GetBattleSpeedMultiple();
    for (int i = 0; i < int(std::size(Multiples)); ++i) {
        if (int(stored * 10) == int(Multiples[i] * 10)) m_SpeedUpState = i;
    }
    Apply(stored);
}

void BattleFormSpeedUpPanel::Apply(float multiple)
{
    Root().SetPage(m_SpeedUpState);
    At("title").SetText(Format("X{0:F1}", multiple));
    The<engine::Clock>().SetSpeed(multiple);
}

// ---- Words and faces

void BattleFormBossPopupBubble::Bind()
{
    On<BattleFormBossPopupBubbleArgs>([this](const BattleFormBossPopupBubbleArgs& event) {
        BossTransform = event.BossTransform;
        At("BossTxt").SetText(event.BossText);
        Root().SetPage(At("BossTxt").Letters() < 14 ? 0 : 1);
        TimeCount = 0;
        SetVisible(true);
    });
}

// The bubble hangs centred above the boss and is clamped sideways: at a width of 200, X stays
// between 12 and 508. While FromWorld finds no point for the boss, the bubble keeps its last
// place, but its six seconds go on.
void BattleFormBossPopupBubble::Update(float elapsed, float)
{
    constexpr float HideTime = 6, Above = 2.5f; // metres
    TimeCount += elapsed;
    if (!Root().IsVisible()) return;
    if (TimeCount > HideTime) return SetVisible(false);
    if (!BossTransform) return;
    const auto at = The<engine::Gui>().FromWorld(BossTransform->Position() + Vec3{0, Above, 0});
    if (!at) return;
    Root().SetX(std::clamp(at->X - Root().Width() / 2, 12.f, 708 - Root().Width()));
    Root().SetY(at->Y - Root().Height());
}

void BattleFormMonsterNewTipsPanel::Bind()
{
    On<UIShowBossWarningFormEventArgs>([this](const UIShowBossWarningFormEventArgs& event) {
        if (event.Type != 1 || IsCheckShowMonster(event.MonsterId)) return;
        At("monster_icon").SetPicture(Pictures::Of("Icon_Monster/icon_monster_", event.MonsterId, "_01_t"));
        SetVisible(true);
        Root().Play("t0");
        if (m_Hiding) m_Hiding->Destroy();
        m_Hiding = m_Scope.After(
            10, [this] { SetVisible(false); }, engine::Time::Real);
    });
}

// ---- Who is out of sight

namespace {
constexpr const char* DirectionItems[] = {"Battle/battle_direction_monsterItem", "Battle/battle_direction_eliteItem",
                                          "Battle/battle_direction_bossItem"};

// Of what lies behind the camera: where the way there leaves the picture.
std::optional<Vec2> OnScreen(Vec3 place, Vec3 leader)
{
    constexpr float Near = 15; // metres, surely before the camera
    const auto& gui = The<engine::Gui>();
    const auto point = gui.FromWorld(place);
    // A place 60 metres behind the leader is replaced by one 15 metres from him in the same
    // direction, so that the arrow still has a point to aim at.
    return point ? point : gui.FromWorld(leader + Normalize(place - leader) * Near);
}
}

void BattleFormPointGuidePanel::Bind()
{
    On<BattleShowGuidePointEventArgs>([this](const BattleShowGuidePointEventArgs& event) { Show(event); });
}

void BattleFormPointGuidePanel::Opened()
{
    for (const auto& kind : m_DirectionDic) {
        for (const Indicator& one : kind) one.Item->SetVisible(false);
    }
}

// Arrows belong to a position in the list, not to an id: the next place out of sight takes the
// next arrow, and a new one is made only when they run out. With 4 arrows and 3 places out of
// sight, the last loop hides the fourth.
void BattleFormPointGuidePanel::Show(const BattleShowGuidePointEventArgs& event)
{
    const RoleBase* hero = The<BattleManager>().GetMainRole();
    if (!hero) return;
    const Vec3 from = hero->Object().Position();
    const float width = Root().Width(), height = Root().Height();
    auto& indicators = m_DirectionDic.at(size_t(event.GuideType));
    size_t shown = 0;
    for (const auto& [id, place] : event.ShowPointDict) {
        const auto there = OnScreen(place, from);
        if (!there) continue;
        const Vec2 point = *there - Vec2{Root().X(), Root().Y()};
        if (point.X >= 0 && point.X <= width && point.Y >= 0 && point.Y <= height) continue; // it is seen
        if (shown == indicators.size()) indicators.push_back({&Root().Add(DirectionItems[size_t(event.GuideType)])});
        Place(indicators[shown++], point, Distance(from, place));
    }
    for (; shown < indicators.size(); ++shown) indicators[shown].Item->SetVisible(false);
}

// Keeps the whole item inside the panel and turns its arrow towards the true point. In a panel 700
// wide, an item 60 wide and a point at X 900 give a middle of 670; at equal height the angle is 0.
void BattleFormPointGuidePanel::Place(Indicator& indicator, Vec2 point, float distance)
{
    Widget& item = *indicator.Item;
    const Vec2 half = Vec2{item.Width(), item.Height()} * 0.5f;
    const Vec2 middle{std::clamp(point.X, half.X, Root().Width() - half.X),
                      std::clamp(point.Y, half.Y, Root().Height() - half.Y)};
    item.SetVisible(true);
    item.SetMiddle(middle);
    item.At("arrow").SetRotation(engine::Degrees(std::atan2(point.Y - middle.Y, point.X - middle.X)));
    Widget* metres = item.Find("dir");
    if (metres && std::exchange(indicator.Metres, int(distance)) != int(distance))
        metres->SetText(Format("{0}M", int(distance)));
}

// ---- Reports

std::string BattleFormBattleReportPanel::ShortForm(int64_t damage)
{
    // Each division cuts off the remainder: 100000 stays as it is, 100001 becomes 100K, 9999999
    // becomes 9999K and 10000000 becomes 10M.
    if (damage <= 100000) return std::to_string(damage);
    if (damage < 10000000) return std::to_string(damage / 1000) + "K";
    if (damage < 10000000000) return std::to_string(damage / 1000000) + "M";
    return std::to_string(damage / 1000000000) + "B";
}

void BattleFormBattleReportPanel::Bind()
{
    On<ShowReportDamage>([this](const ShowReportDamage& report) {
        if (m_ReportInfoQueue.Add({report.RoleId, report.TotalDamage})) Play();
    });
}

void BattleFormBattleReportPanel::Opened()
{
    m_ReportInfoQueue.Clear();
    Root().SetX(-241);
    Root().SetVisible(false);
}

// Shows one report for about 2.7 seconds, the slides in and out included, then calls itself as
// long as Next finds another. The banner must begin at -241, where Opened puts it and where each
// run leaves it for the next.
void BattleFormBattleReportPanel::Play()
{
    const Report& report = m_ReportInfoQueue.Shown();
    At("icon").SetPicture(Pictures::RoleIcon(report.RoleId));
    At("num").SetText(ShortForm(report.TotalDamage));
    Root().SetVisible(true);
    engine::Sequence banner(m_Scope);
    banner.Wait(0.1f).Add(engine::MoveXTo(m_Scope, Root(), 0, 0.3f)).Wait(2);
    banner.Add(engine::MoveXTo(m_Scope, Root(), -241, 0.3f)).RealTime().Then([this] {
        Root().SetVisible(false);
        if (m_ReportInfoQueue.Next()) Play();
    });
}

}
