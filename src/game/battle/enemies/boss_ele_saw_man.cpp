/*
 * Lets a saw boss show his saw, set the road alight and react to low HP. Named calls reach
 * StartSaw, StopSaw and BurnRoad through OnCall. The BLAZING_FIRE buff links them: it selects
 * flames instead of sparks and is required for the burning road. An event marks the change of
 * state, which IsCanChangeState then no longer offers.
 */
#include "game/battle/enemies/boss_ele_saw_man.h"

#include "engine/app/tables.h"
#include "engine/base/text.h"
#include "engine/motion/particles.h"
#include "game/battle/combat/skill_effects.h"
#include "game/battle/combat/skill_manager.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/core/asset_ids.h"
#include "game/core/enums/battles.h"
#include "game/data/rows/fighters.h"
#include "game/data/tables.h"

namespace game {

constexpr GameEffectId DustCloudEffect = 20009;
constexpr GameEffectId BurningRoadEffect = 200113;
constexpr int SetsHimselfOnFire[] = {2005, 2105, 2205}; // ids in MonsterSkill.tsv of the skill's three versions

using engine::ParticleSystem;

void Boss_EleSawMan::OnInit()
{
    BossEnemy::OnInit();
    // Gives null if the model lacks the part, so StartSaw and StopSaw check each effect before
    // use.
    const auto find = [this](const char* part) {
        engine::SceneObject* found = Object().Find(part);
        return found ? found->Get<ParticleSystem>() : nullptr;
    };
    m_Skill2_Effect_1 = find("Boss_41010_Skill_2_2");
    m_Skill2_Effect_2 = find("Boss_41010_Skill_2_2_Fire");
}

void Boss_EleSawMan::OnShow(engine::EntityData& data)
{
    BossEnemy::OnShow(data);
    The<EffectManager>().AddGameEffect(DustCloudEffect, 999, *this);
    IsChangeState = FirstReach10PercentHp = false;
    // Without one of these skills, IsCanChangeState is false from the start.
    HasChangeStateSkill = std::any_of(std::begin(SetsHimselfOnFire), std::end(SetsHimselfOnFire),
                                      [this](int skill) { return Skills().HasSkill(skill); });
    // Once set, the flag stays set until the next OnShow; events of other types do not clear it.
    m_Scope.On<BattleBossShowResponseEventArgs>(
        [this](const auto& e) { IsChangeState |= e.ExhibitType == BossExhibitEnum::CHANGESTATE; });
}

constexpr int FirstSawMan = 41010; // monster id of the saw man in the first chapter

void Boss_EleSawMan::OnUpdate(float elapsed, float realElapsed)
{
    BossEnemy::OnUpdate(elapsed, realElapsed);
    // The limit itself does not count: of 1000 HP, 190 makes him speak and 200 does not.
    if (FirstReach10PercentHp || GetEnemyData().TypeId != FirstSawMan || HpRatio() >= 0.2f) return;
    FirstReach10PercentHp = true;
    Say("text_Tips_10001");
}

void Boss_EleSawMan::OnDead()
{
    StopSaw();
    BossEnemy::OnDead();
}

bool Boss_EleSawMan::OnCall(Name operation, const engine::CallValues& values)
{
    if (operation == Name("StartSaw"))
        StartSaw();
    else if (operation == Name("StopSaw"))
        StopSaw();
    else if (operation == Name("BurnRoad"))
        BurnRoad();
    else
        return BossEnemy::OnCall(operation, values);
    return true;
}

void Boss_EleSawMan::StartSaw()
{
    const bool isBurning = IsHaveBuff(BuffType::BLAZING_FIRE);
    for (ParticleSystem* effect : {m_Skill2_Effect_1, m_Skill2_Effect_2}) {
        if (!effect) continue;
        // True for exactly one effect: the sparks if he is not burning, the flames if he is. The
        // other is switched off.
        const bool isIts = isBurning == (effect == m_Skill2_Effect_2);
        effect->Object().SetActive(isIts);
        if (isIts && !effect->IsPlaying()) effect->Play();
    }
}

void Boss_EleSawMan::StopSaw()
{
    // Stops both, because the buff may have come or gone since StartSaw.
    for (ParticleSystem* effect : {m_Skill2_Effect_1, m_Skill2_Effect_2}) {
        if (effect) effect->Stop();
    }
}

void Boss_EleSawMan::BurnRoad()
{
    const DRMonsterSkill* charge = engine::Rows<DRMonsterSkill>().Find(CurrentSkillId());
    if (!charge || !IsHaveBuff(BuffType::BLAZING_FIRE)) return;
    const float seconds = engine::ToFloat(charge->OtherParams.at(0));
    auto road = engine::MakePooled<GameEffectData>(BurningRoadEffect);
    road->Position = Object().Position();
    road->FollowObject = &Object();
    // The ground outlasts the following by 4 s: for a charge of 2 s it follows the boss for 3 s
    // and exists for 7 s.
    road->FollowTime = seconds + 1;
    road->LifeTime = seconds + 5;
    The<EffectManager>().AddGameEffect<EffectSkillRoad>(std::move(road));
}

}
