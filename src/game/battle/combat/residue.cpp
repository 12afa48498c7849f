/*
 * Keeps an area on the ground or on an entity that gives buffs at intervals and can explode. The
 * constructor fills the data from a table row, callers may change it before the entity is shown,
 * and OnShow turns it into scale, sound and parent. OnUpdate repeats AddBuff, then fades and hides
 * the residue. Subclasses must call ResidueBase::OnShow before ExplodeAfter or Data(), because it
 * sets m_Data.
 */
#include "game/battle/combat/residue.h"

#include "engine/motion/particles.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/effects.h"
#include "game/core/constants.h"
#include "game/core/sounds.h"
#include "game/data/rows/fighters.h"
#include "game/data/tables.h"

namespace game {

ResidueBaseData::ResidueBaseData(int typeId) : SceneEntityData(typeId)
{
    // Without a row the fields keep their defaults, and the caller fills in what it needs.
    if (typeId == 0) return;
    const DRResidue& row = GetDRResidue(typeId);
    Name = row.AssetName;
    AssetName = row.AssetName;
    DurationTime = row.DurationTime;
    DamageRate = row.DamageRate;
    DamageRange = row.DamageRange;
    BuffList = row.BuffList;
    SoundId = row.SoundId;
}

void ResidueBase::Create(int residueId, Vec3 position, TargetableObject* attacker, engine::LayerMask targets)
{
    auto data = engine::MakePooled<ResidueBaseData>(residueId);
    // Drops the height, so that a missile exploding in the air leaves its residue on the ground.
    data->Position = position.Horizontal();
    data->AttackObject = attacker;
    data->TargetLayer = targets;
    The<engine::Entities>().Show<ResidueBase>(data);
}

void ResidueBase::OnShow(engine::EntityData& data)
{
    SceneEntity::OnShow(data);
    m_Data = &dynamic_cast<ResidueBaseData&>(data);
    // The asset has a radius of 1 m, so its scale is the radius in metres.
    if (m_Data->DamageRange > 0) Object().SetLocalScale(Object().LocalScale() * m_Data->DamageRange);
    m_IntervalTimer = m_LifeTimer = 0;
    m_IsFading = false;
    // Undoes the fade-out from the last time this object was shown.
    if (auto* fade = Object().Get<IEffectFadeOut>()) fade->Reset();
    if (auto* edge = Object().Find("Edge")) edge->SetActive(IsForHeroes());
    m_SoundEntityId = m_Data->SoundId > 0 ? PlayGameSound(m_Data->SoundId) : 0;
    if (!m_Data->ParentEntity) return;
    // Must come before the local position and rotation are set, since these are relative to the
    // new parent.
    The<engine::Entities>().Attach(*this, *m_Data->ParentEntity, m_Data->ParentTransform);
    if (!m_Data->IsResetPositionAndRotation) return;
    Object().SetLocalPosition(m_Data->ResetPosition);
    Object().SetLocalRotation(m_Data->ResetRotation);
}

void ResidueBase::OnHide(bool isShutdown)
{
    StopSound(m_SoundEntityId);
    SceneEntity::OnHide(isShutdown);
}

void ResidueBase::OnUpdate(float elapsed, float realElapsed)
{
    SceneEntity::OnUpdate(elapsed, realElapsed);
    // Without a positive duration the residue neither gives buffs nor ends by itself.
    if (m_Data->DurationTime <= 0) return;
    m_IntervalTimer += elapsed;
    // The first buffs come after one full interval, not at once: a rate of 1 gives them after
    // about 1, 2 and 3 seconds.
    if (m_IntervalTimer >= m_Data->DamageRate) {
        m_IntervalTimer = 0;
        AddBuff();
    }
    m_LifeTimer += elapsed;
    constexpr float FadeSeconds = 0.6f;
    // With a duration of 3 s the fade starts after 2.4 s. The flag makes it start once; otherwise
    // every update would restart it. A duration below 0.6 s starts fading in the first update and
    // is hidden before the fade ends.
    if (!m_IsFading && m_LifeTimer > m_Data->DurationTime - FadeSeconds) {
        m_IsFading = true;
        if (auto* fade = Object().Get<IEffectFadeOut>()) fade->FadeOut(FadeSeconds);
    }
    if (m_LifeTimer > m_Data->DurationTime) HideSelf();
}

bool ResidueBase::IsForHeroes() const { return (m_Data->TargetLayer & Constant::Layer::PlayerLayerMask) != 0; }

bool ResidueBase::HurtsHeroes(Vec3 position) const
{
    constexpr float HeroRadius = 0.5f; // metres
    // Measures to the edge of the hero's body and ignores height: a range of 2 still reaches a
    // hero 2.5 m away.
    return IsForHeroes() &&
           Distance(Object().Position().Horizontal(), position.Horizontal()) <= m_Data->DamageRange + HeroRadius;
}

void ResidueBase::AddBuff()
{
    for (TargetableObject* target :
         FindTargets(Sphere{Object().Position(), m_Data->DamageRange}, m_Data->TargetLayer)) {
        // Happens even if the residue has no buffs to give.
        if (auto* hero = dynamic_cast<RoleBase*>(target)) hero->MarkInDangerArea();
        for (const int buff : m_Data->BuffList) {
            if (buff != 0) target->AddBuff(m_Data->AttackObject.Get(), buff);
        }
    }
}

void ResidueBase::ExplodeAfter(float seconds)
{
    // Position and damage are read when the time is up, so a residue attached to a moving target
    // explodes where that target is then.
    m_Scope.After(seconds, [this] {
        const Hit hit = MakeHit(m_Data->AttackObject.Get());
        hit->Damage = m_Data->OtherDamageValue;
        const Sector around{Object().Position(), Object().Forward(), m_Data->DamageRange, 360};
        SkillUtility::UmbrellaDamage(around, hit, {m_Data->TargetLayer, m_Data->ApplyDamageObjectTypes});
    });
}

void Role1011SuperBombResidue::OnShow(engine::EntityData& data)
{
    ResidueBase::OnShow(data);
    ExplodeAfter(2);
}

void Boss_41010_Skill_3_Residue::OnShow(engine::EntityData& data)
{
    ResidueBase::OnShow(data);
    const auto systems = Object().FindAllInChildren<engine::ParticleSystem>();
    // The first three particle systems last as long as the residue.
    for (size_t i = 0; i < std::min<size_t>(systems.size(), 3); ++i) {
        systems[i]->Settings().Duration = Data().DurationTime;
        systems[i]->Settings().Life = Data().DurationTime;
    }
    // Comes after the loop, so that the first system starts with the new times.
    if (!systems.empty()) systems[0]->Play();
    ExplodeAfter(1.5f);
}

}
