/*
 * Plays the sounds, calls and effects that a table ties to animation clips. ShowDueEffects follows
 * the running clip and picks the entries whose start time has just passed, while the public Show
 * takes a clip name and ignores time. Both hand each chosen entry to the private Show, which
 * checks the buff condition and the child object before anything starts.
 */
#include "game/battle/enemies/skill_effect_control.h"

#include "game/battle/combat/effects.h"
#include "game/battle/enemies/actor_body.h"
#include "game/battle/enemies/enemy.h"

namespace game {

void SkillEffectControl::SkillEfffectMapping::Fields(engine::Archive& a)
{
    a("SkillClipName", SkillClipName)("At", At)("EffecID", EffecID)("Sound", Sound)("Call", Call)("Node", Node);
    a("Place", Offset)("LifeTime", LifeTime)("IsAttached", IsAttached)("WhileBuff", WhileBuff);
}

void SkillEffectControl::Fields(engine::Archive& a)
{
    a("AttackSoundId", AttackSoundId)("SkillEfffectMappingList", SkillEfffectMappingList);
}

void SkillEffectControl::ShowDueEffects(Enemy& enemy)
{
    const ActorBody& body = enemy.Body();
    const float now = body.Progress();
    // A lower progress means that the clip began again. Resetting to -1 rather than 0 lets entries
    // with At = 0 pass the `> before` test.
    if (now < m_HandledProgress || body.CurrentClip() != m_Clip) {
        m_Clip = body.CurrentClip();
        m_HandledProgress = -1;
    }
    const float before = std::exchange(m_HandledProgress, now);
    for (SkillEfffectMapping& mapping : SkillEfffectMappingList) {
        // The interval is open below and closed above, so an entry runs once per pass: with At
        // 0.45, a step from 0.40 to 0.50 shows it, and the next step starts at 0.50 and skips it.
        if (mapping.At > before && mapping.At <= now && mapping.SkillClipName == m_Clip) Show(enemy, mapping);
    }
}

void SkillEffectControl::Show(Enemy& enemy, const std::string& skillName)
{
    for (SkillEfffectMapping& mapping : SkillEfffectMappingList) {
        if (mapping.SkillClipName == skillName) Show(enemy, mapping);
    }
}

void SkillEffectControl::Show(Enemy& enemy, SkillEfffectMapping& mapping)
{
    // With WhileBuff = -5, isWanted is false, so the entry is dropped while the enemy has buff 5.
    const bool isWanted = mapping.WhileBuff > 0;
    if (mapping.WhileBuff != 0 && enemy.IsHaveBuff(BuffType(std::abs(mapping.WhileBuff))) != isWanted) return;
    engine::SceneObject* node = mapping.Node.empty() ? nullptr : Object().Find(mapping.Node);
    if (!node && !mapping.Node.empty())
        engine::Fail("{0} has no child object \"{1}\" for an effect", Object().Name(), mapping.Node);
    enemy.PlaySound(mapping.Sound);
    if (!mapping.Call.empty()) Object().Call(Name(mapping.Call), {});
    // Entries without an effect are valid: their sound and call have already run.
    if (mapping.EffecID <= 0) return;
    auto effect = engine::MakePooled<GameEffectData>(mapping.EffecID);
    effect->LifeTime = mapping.LifeTime;
    if (mapping.IsAttached) {
        effect->SetParent(enemy, node);
        effect->IsResetPositionAndRotation = true;
        effect->ResetPosition = mapping.Offset;
        // Each entry keeps at most one attached effect: the new id is stored and the previous
        // effect removed. The id must be read before the move below empties `effect`.
        The<EffectManager>().RemoveGameEffect(std::exchange(mapping.LastEffectId, effect->Id));
    } else {
        // The offset turns with the enemy even when a child object gives the starting point.
        effect->Position = (node ? *node : Object()).Position() + Object().Rotation() * mapping.Offset;
        effect->Rotation = Object().Rotation();
    }
    The<EffectManager>().AddGameEffect(std::move(effect));
}

int SkillEffectControl::GetEffectIDbySkillName(const std::string& skillName) const
{
    for (const SkillEfffectMapping& mapping : SkillEfffectMappingList) {
        if (mapping.SkillClipName == skillName && mapping.EffecID > 0) return mapping.EffecID;
    }
    return 0;
}

}
