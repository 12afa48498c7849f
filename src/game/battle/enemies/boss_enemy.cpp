#include "game/battle/enemies/boss_enemy.h"

#include "engine/app/texts.h"
#include "game/battle/combat/effects.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/battle/hud_events.h"
#include "game/battle/queries.h"
#include "game/core/asset_ids.h"
#include "game/data/rows/fighters.h"

namespace game {

constexpr GameEffectId RebornBossEffect = 200001;

namespace {
// True in modes without boss cutscenes, where the boss's body is always visible.
bool IsModeWithoutCutscenes()
{
    const BattleModeEnum mode = CurrentBattleMode();
    return mode == BattleModeEnum::RUNAWAY || mode == BattleModeEnum::ROADOFTRIAL;
}
}

void BossEnemy::OnShow(engine::EntityData& data)
{
    SkillEnemy::OnShow(data);
    Agent().SetPriority(10);
    if (GetEnemyData().IsRebirth) The<EffectManager>().AddGameEffect(RebornBossEffect, 999, *this);
    ShowHeadBar(true);
    ShowHp();
    m_Scope.On<BossStrengthen>([this] {
        GetAttributes().ConsumeAttr.Set(AttributeTypeEnum::ATTACK, 100000);
        GetAttributes().ConsumeAttr.Set(AttributeTypeEnum::DEFENSE, 10000);
    });
}

void BossEnemy::ShowHeadBar(bool isShown)
{
    if (IsModeWithoutCutscenes() || !GetEnemyData().BaseData().IsShowTimeLine)
        Fire(HeadBarRequestEventArgs{this, 5, isShown});
}

void BossEnemy::ShowHp() const { Fire(BattleBossHpUptadeEventArgs{GetEnemyData().TypeId, CurHp(), MaxHp(), false}); }

void BossEnemy::Say(const std::string& key) const
{
    Fire(BattleFormBossPopupBubbleArgs{engine::Text(key), &Object()});
}

void BossEnemy::ShowRenderer(bool isActive)
{
    SkillEnemy::ShowRenderer(isActive);
    if (!IsModeWithoutCutscenes()) ShowBody(isActive);
}

void BossEnemy::OnHit(const Hit& hit)
{
    SkillEnemy::OnHit(hit);
    ShowHp();
}

void BossEnemy::OnDead()
{
    if (!IsModeWithoutCutscenes() && IsBattleFinish()) Fire(CameraFollowBossEventArgs{&Object()});
    // Requests the new boss before the battle counts the death. Otherwise the battle could end.
    if (CurrentBattleMode() == BattleModeEnum::RUNAWAY) DeadRebirth();
    SkillEnemy::OnDead();
}

// RUNAWAY mode: the boss returns after each death, with full HP and four times its previous attack value.
void BossEnemy::DeadRebirth() const
{
    constexpr float RebirthDelay = 4.3f; // seconds between death and rebirth
    using enum AttributeTypeEnum;
    const auto again = engine::MakePooled<game::EnemyData>(GetEnemyData().TypeId);
    again->Name = "Boss";
    again->IsRebirth = true;
    again->Position = Object().Position().Horizontal();
    again->Attributes.StrengthAttr.Set(MAX_HP, float(MaxHp()));
    again->Attributes.StrengthAttr.Set(HP, float(MaxHp()));
    again->Attributes.StrengthAttr.Set(ATTACK, 4 * float(GetEnemyData().Attack()));
    Fire(BattleEnemyTargetNumUpdateRequestEventArgs{1});
    Fire(BattleEnemyCreateRequestEventArgs{.EnemyData = again, .Delay = RebirthDelay});
}

}
