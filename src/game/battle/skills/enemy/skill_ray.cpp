/*
 * Moves the end point of a beam over the ground, draws the line to it from the sender and burns
 * the area around it at intervals. OnShow chooses direction, sound, warning and ground effect;
 * OnUpdate then checks for the end, moves the end point, turns the sender and calls Burn. A line
 * attack runs straight ahead for BurnDis metres, while the other mode follows a target until Time
 * has run out. Subclasses extend Burn with explosions or effects, and OnHide removes the line, the
 * sound and the warning.
 */
#include "game/battle/skills/enemy/skill_ray.h"

#include "engine/app/tables.h"
#include "engine/draw/renderer.h"
#include "game/battle/actors/targetable_object.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/skill_effects.h"
#include "game/battle/combat/skill_range.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/core/sounds.h"
#include "game/data/rows/system.h"

namespace game {

constexpr GameSoundId SearchingRaySound = 52209;
constexpr GameSoundId LineRaySound = 52213;
constexpr GameSoundId RayTraceExplodesSound = 52214;

using engine::SceneObject;

namespace {

// An angle of 360 makes the sector a full circle, so the direction of `centre` does not matter.
// The layer is fixed to the players here, whatever TargetLayer the entity's data holds.
void BurnAround(const SceneObject& centre, float radius, const Hit& hit)
{
    SkillUtility::UmbrellaDamage({centre.Position(), centre.Forward(), radius, 360}, hit,
                                 {Constant::Layer::PlayerLayerMask, {}, 0, &centre});
}

struct SkillRayBoomData : SceneEntityData {
    SkillRayBoomData()
    {
        Name = "RayBoom";
        AssetName = "Skill/RayBoom";
    }
    float WaitBoomTime = 1, Boom_Range = 1;
    game::Hit Damage;
    int BoomEffectID = 0;
};

// A part of the trace of a beam. It explodes after WaitBoomTime seconds, even if the beam has ended.
class SkillRayBoomEntity : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::SkillObject;

protected:
    void OnShow(engine::EntityData& data) override
    {
        SceneEntity::OnShow(data);
        const auto& boomData = dynamic_cast<SkillRayBoomData&>(data);
        // The callback keeps a reference to the data, so the data has to live as long as the
        // entity.
        m_Scope.After(boomData.WaitBoomTime, [this, &boomData] {
            // Half of Boom_Range: a beam that burns within 1 metre leaves explosions with a radius
            // of 0.5 metres.
            BurnAround(Object(), boomData.Boom_Range * 0.5f, boomData.Damage);
            The<EffectManager>().AddGameEffect(boomData.BoomEffectID, 6, Object().Position());
            PlayGameSound(RayTraceExplodesSound);
            HideSelf();
        });
    }
};

}

SkillRaySweepingObjData::SkillRaySweepingObjData(int effectId)
{
    TargetLayer = Constant::Layer::PlayerLayerMask;
    EndsWithSender = true;
    const DRGameEffect* row = engine::Rows<DRGameEffect>().Find(effectId);
    // Stops here because the asset name below comes from the row, and without it there is nothing
    // to show.
    if (!row) engine::Fail("GameEffect {0} missing, a beam cannot be shown", effectId);
    Name = row->AssetName;
    AssetName = row->AssetName;
}

void SkillRayEntity::OnShow(engine::EntityData& data)
{
    SceneEntity::OnShow(data);
    m_Data = &dynamic_cast<SkillRaySweepingObjData&>(data);
    m_LineRender = Object().FindAllInChildren<engine::Line>();
    m_BeginPos = Object().Position();
    live_time = 0;
    float seconds = m_Data->Time;
    if (m_Data->IsLineAttack) {
        // A line attack ignores Time; its duration follows from the distance: 10 metres at 5
        // metres per second take 2 seconds. The trace effect then follows the end point for 2
        // seconds and lives for 6.
        seconds = m_Data->Move_Speed > 0 ? m_Data->BurnDis / m_Data->Move_Speed : 0;
        // The direction is taken once, so the beam stays straight even if the sender turns later.
        if (m_Data->AttackObject) Object().SetForward(m_Data->AttackObject->Object().Forward().Horizontal());
    }
    lineSoundID = PlayGameSound(m_Data->IsLineAttack ? LineRaySound : SearchingRaySound);
    if (!m_Data->IsLineAttack) ShowWarning();
    // Returns early without a ground effect, so steps that every beam needs belong above this
    // line.
    if (m_Data->LandEffectID == 0) return;
    auto trace = engine::MakePooled<GameEffectData>(m_Data->LandEffectID);
    trace->Position = m_BeginPos;
    trace->Rotation = Object().Rotation();
    trace->LifeTime = seconds + 4;
    trace->FollowObject = &Object();
    trace->FollowTime = seconds;
    trace->AttackObject = m_Data->AttackObject;
    The<EffectManager>().AddGameEffect<EffectSkillRay>(std::move(trace));
}

void SkillRayEntity::ShowWarning() // shows a red warning area, larger than the burn so that the player can react
{
    auto warning = engine::MakePooled<ShowSkillRangeData>();
    warning->Position = m_BeginPos;
    warning->RangeNumber_1 = m_Data->Boom_Range + 1.1f;
    warning->RangeNumber_2 = 360;
    // Outlasts the beam by a second, so it is OnHide that removes the warning when the beam ends.
    // The id is stored before the pointer is moved away below.
    warning->CompleteTime = m_Data->Time + 1;
    warning->AttackObject = m_Data->AttackObject;
    m_WarningId = warning->Id;
    The<engine::Entities>().Show<ShowSkillRange>(std::move(warning));
}

void SkillRayEntity::OnUpdate(float elapsed, float realElapsed)
{
    SceneEntity::OnUpdate(elapsed, realElapsed);
    SceneObject& head = Object();
    const SceneObject* target = m_Data->TargetObj.Get();
    // When following, a removed target ends the beam, so `target` is not null wherever it is used
    // below. A line attack does not look at the target at all.
    const bool isOver =
        m_Data->IsLineAttack ? Distance(head.Position(), m_BeginPos) > m_Data->BurnDis : m_Data->Time <= 0 || !target;
    if (isOver || !m_Data->StartObj) return HideSelf();
    // Both timers advance before `elapsed` may be set to 0, so a beam that rests near its target
    // still runs out of time and still burns.
    m_Data->Time -= elapsed;
    live_time += elapsed;
    if (!m_Data->IsLineAttack && Distance(head.Position(), target->Position()) > m_Data->FollowDis)
        head.LookAt(target->Position());
    else if (!m_Data->IsLineAttack)
        elapsed = 0; // the beam's end is near enough to the target: do not move the end
    head.SetPosition(head.Position() + head.Forward() * (m_Data->Move_Speed * elapsed));
    // Looks the warning up by id in each update, as it may already be gone.
    if (auto* warning = m_WarningId != 0 ? The<engine::Entities>().Find<ShowSkillRange>(m_WarningId) : nullptr)
        warning->Object().SetPosition(head.Position().Horizontal() + engine::Up * 0.18f);
    const Vec3 points[] = {m_Data->StartObj->Position(), head.Position()};
    DrawTo(points);
    if (m_Data->AttackObject) {
        SceneObject& sender = m_Data->AttackObject->Object();
        const Vec3 offset = (head.Position() - sender.Position()).Horizontal();
        // A zero offset has no direction to face, for example when the end point is right above
        // the sender.
        if (offset != Vec3{}) sender.SetForward(offset);
    }
    // The surplus is dropped, not carried over: with a DamageRate of 0.3 and updates of 0.2
    // seconds, a burn comes every 0.4 seconds.
    if (live_time <= m_Data->DamageRate) return;
    live_time = 0;
    Burn();
}

void SkillRayEntity::OnHide(bool isShutdown)
{
    // Empties the lines so that they do not keep the last beam. The ids are set to 0 as they are
    // used, so a second call cannot hide the same warning again.
    DrawTo({});
    StopSound(std::exchange(lineSoundID, 0)); // needed if the beam ends before its sound
    if (const int warning = std::exchange(m_WarningId, 0)) The<engine::Entities>().Hide(warning);
    SceneEntity::OnHide(isShutdown);
}

void SkillRayEntity::DrawTo(std::span<const Vec3> points) const
{
    for (engine::Line* line : m_LineRender) line->SetPoints(points);
}

void SkillRayEntity::Burn() { BurnAround(Object(), m_Data->Boom_Range, m_Data->Damage); }

// In a line attack each burn also leaves an explosion at the present position, which goes off
// DelayTime seconds later while the end point moves on. At 5 metres per second and a DamageRate of
// 0.3 the explosions lie at least 1.5 metres apart.
void SkillRaySweepingEntity::Burn()
{
    SkillRayEntity::Burn();
    if (!Data().IsLineAttack) return;
    auto left = engine::MakePooled<SkillRayBoomData>();
    left->Position = Object().Position();
    left->WaitBoomTime = Data().DelayTime;
    left->Boom_Range = Data().Boom_Range;
    left->Damage = Data().Damage;
    left->BoomEffectID = Data().BoomEffectID;
    left->AttackObject = Data().AttackObject;
    left->TargetLayer = Data().TargetLayer;
    The<engine::Entities>().Show<SkillRayBoomEntity>(std::move(left));
}

void SkillRaySweepingObj::Burn()
{
    SkillRayEntity::Burn();
    The<EffectManager>().AddGameEffect(Data().BoomEffectID, 6, Object().Position());
}

}
