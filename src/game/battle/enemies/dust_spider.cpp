#include "game/battle/enemies/dust_spider.h"

#include "engine/base/random.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/residue.h"
#include "game/battle/combat/skill_slots.h"
#include "game/battle/enemies/brought_by.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/core/constants.h"
#include "game/data/rows/fighters.h"

namespace game {

using engine::LookRandom;
using engine::Random;

namespace {

constexpr int SplitSkill = 30061, BurstSkill = 30062;

// The request outlives the body, and the battle counts them before it hears of this death.
void Split(const Enemy& spider, int childStage, float after)
{
    const EnemyData& mine = spider.GetEnemyData();
    const int id = ChildOf(mine.TypeId), hp = spider.MaxHp() / 2;
    if (id == 0) engine::Fail("monster {0} splits into nobody", mine.TypeId);
    auto& random = The<Random>();
    const Vec3 aside{random.Float(-1, 1), 0, random.Float(-1, 1)};
    for (int i = 0; i < 2; ++i) {
        const auto child = engine::MakePooled<EnemyData>(id, hp, hp);
        child->Position = spider.Object().Position() + aside;
        child->BeCreateType = EnemyBeCreateType::TRIGGER;
        child->BronType = EnemyBronType::SPLITOUT;
        child->SplitCount = childStage;
        Fire(BattleEnemyCreateRequestEventArgs{.EnemyData = child, .After = after});
    }
    Fire(BattleEnemyTargetNumUpdateRequestEventArgs{2});
}

// Venom for whoever stood beside it, and a pool of it.
void Pop(Enemy& spider, float reach, float poolScale)
{
    const auto& skills = spider.GetEnemyData().SkillDatas();
    const auto found = skills.find(BurstSkill);
    if (found == skills.end()) return;
    const DRMonsterSkill& row = *found->second;
    const Hit hit = MakeHit(&spider);
    hit->Damage = int(float(row.SkillApplyValue) * 0.01f * float(spider.GetEnemyData().BaseData().Attack));
    const Vec3 here = spider.Object().Position();
    SkillUtility::UmbrellaDamage(
        {here, spider.Object().Forward(), row.SkillRange.at(0) * reach, row.SkillRange.at(1)}, hit,
        {Constant::Layer::PlayerLayerMask, row.SkillObject, BurstSkill, &spider.Object()});
    const int stage = spider.GetEnemyData().SplitCount, pool = stage == 1 ? 2007 : stage == 0 ? 2008 : 2006;
    ResidueBase::Leave(pool, here, &spider, Constant::Layer::PlayerLayerMask);
    The<EffectManager>().AddGameEffect(300133, 5, here, {}, poolScale);
    spider.PlaySound(42104);
}

float SizeOf(int stage) { return stage == 1 ? 0.55f : stage == 0 ? 0.2f : 1; }

}

// ---- The large one

void Elite_DustSpider::OnShow(engine::EntityData& data)
{
    auto& mine = dynamic_cast<EnemyData&>(data);
    mine.Scale = Vec3{1, 1, 1} * (mine.SplitCount == 1 ? 0.6f : mine.SplitCount == 0 ? 0.4f : 1);
    EliteEnemy::OnShow(data);
}

void Elite_DustSpider::OnHit(const Hit& hit)
{
    const Hit mine = hit->CopySelf();
    if (mine->HitEffectId == 20003 || mine->HitEffectId == 20010) {
        mine->HitEffectId = GetEnemyData().SplitCount == 0 ? 20012 : 20011;
        if (The<LookRandom>().Percent(20)) mine->HitEffectId = 0;
    }
    EliteEnemy::OnHit(mine);
}

void Elite_DustSpider::OnDead()
{
    const int stage = GetEnemyData().SplitCount;
    Pop(*this, 1, SizeOf(stage));
    if (Skills().IsCanUsedSkill(SplitSkill)) {
        if (stage > 0) Split(*this, 1, 0);
        The<EffectManager>().AddGameEffect(300140, 5, Object().Position(), {}, SizeOf(stage));
    }
    EliteEnemy::OnDead();
}

void Elite_DustSpider::AfterDead(const Hit& hit)
{
    if (GetEnemyData().SplitCount > 0) return HideSelf(); // its two halves stand there
    EliteEnemy::AfterDead(hit);
}

// ---- Those that came out of it

void Special_DustSpider::OnShow(engine::EntityData& data)
{
    auto& mine = dynamic_cast<EnemyData&>(data);
    if (mine.BronType != EnemyBronType::SPLITOUT) mine.SplitCount = 1;
    mine.Scale = Vec3{1, 1, 1} * (mine.SplitCount == 1 ? 2 : 1.3f);
    SpecialEnemy::OnShow(data);
}

void Special_DustSpider::OnHit(const Hit& hit)
{
    const Hit mine = hit->CopySelf();
    mine->HitEffectType = HitEffectType::HEAD;
    if (mine->HitEffectId == 20010 || mine->HitEffectId == 20003 || mine->HitEffectId == 20008)
        mine->HitEffectId = 20015;
    SpecialEnemy::OnHit(mine);
}

void Special_DustSpider::OnDead()
{
    const bool doesSplit = !IsInAir() && GetEnemyData().SplitCount > 0 && Skills().IsCanUsedSkill(SplitSkill);
    if (doesSplit) Split(*this, 0, float(The<Random>().Int(6, 10)) / 10);
    const bool isFrozen = IsHaveBuff(BuffType::FROZEN);
    SpecialEnemy::OnDead();
    if (!isFrozen)
        Pop(*this, GetEnemyData().SplitCount == 1 ? 0.5f : 0.2f, GetEnemyData().SplitCount == 1 ? 0.5f : 0.2f);
}

void Special_DustSpider::AfterDead(const Hit&)
{
    const int stage = GetEnemyData().SplitCount;
    if (DiedInAir)
        ShowEffect(100513, 10, true);
    else
        ShowEffect(300140, 10, true, stage == 1 ? 0.5f : 0.2f);
    if (stage > 0) ShowEffect(300142, 5);
    HideSelf();
}

}
