/*
 * Lets a dying spider burst into venom and, while splits remain, into two smaller spiders.
 * SplitCount steers it all: OnShow settles it before the base class sees the data, and it then
 * selects body scale, burst scale, pool and hit effect. A death passes through ProDead, at once or
 * by way of the BoomDeathEffectManager, then OnDead requests the children and spreads venom, and
 * AfterDead replaces the body with effects. Skill checks and the split come before the base
 * OnDead.
 */
#include "game/battle/enemies/dust_spider.h"

#include "engine/base/random.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/residue.h"
#include "game/battle/combat/skill_manager.h"
#include "game/battle/enemies/death_queue.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/battle/enemies/spawned_by.h"
#include "game/battle/queries.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/core/exact_share.h"
#include "game/core/test_component.h"
#include "game/data/rows/fighters.h"

namespace game {

constexpr GameEffectId SpiderTornApartInAirEffect = 100513;
constexpr GameEffectId SpiderBurstsEffect = 300140;
constexpr GameEffectId SpiderBurstsWithSkillEffect = 300141;
constexpr GameEffectId SpiderDividesEffect = 300142;
constexpr GameSoundId SpiderBurstsSound = 42104;
constexpr GameEffectId InkSplashEffect = 20003;
constexpr GameEffectId SpiderHitEffect = 20011;
constexpr GameEffectId SmallSpiderHitEffect = 20012;
constexpr GameEffectId ShellHitEffect = 20015;
constexpr ResidueId MiddleVenomPool = 2007;
constexpr ResidueId SmallVenomPool = 2008;

using engine::Random;
using engine::VisualRandom;

namespace {

constexpr int SplitSkill = 30061, BurstSkill = 30062;

// Requests two smaller spiders that replace a dead one after `after` seconds; the dead one may be removed earlier.
// Called before the battle is notified of the death, so that the battle counts the new spiders first.
void Split(const Enemy& spider, int childStage, float after)
{
    const EnemyData& enemyData = spider.GetEnemyData();
    // Integer division drops a remainder: a spider with 501 HP leaves two with 250 each.
    const int id = SplitsInto(enemyData.TypeId), hp = spider.MaxHp() / 2;
    if (id == 0) engine::Fail("monster {0} cannot split: no smaller monster is defined for it", enemyData.TypeId);
    auto& random = The<Random>();
    const Vec3 offset{random.Float(-1, 1), 0, random.Float(-1, 1)};
    for (int i = 0; i < 2; ++i) {
        const auto child = engine::MakePooled<EnemyData>(id, hp, hp);
        child->Position = spider.Object().Position() + offset;
        child->BeCreateType = EnemyBeCreateType::TRIGGER;
        child->BronType = EnemyBronType::SPLITOUT;
        // Without this, the child would not know its size: 1 makes a middle spider that splits
        // once more, 0 a small one that does not.
        child->SplitCount = childStage;
        Fire(BattleEnemyCreateRequestEventArgs{.EnemyData = child, .Delay = after});
    }
    Fire(BattleEnemyTargetNumUpdateRequestEventArgs{2});
}

// Damages heroes near the spider with venom and leaves a pool of venom.
void SpreadVenom(Enemy& spider, float reach, float poolScale)
{
    const auto& skills = spider.GetEnemyData().SkillDatas();
    const auto found = skills.find(BurstSkill);
    // A spider without the burst skill leaves no damage, pool or sound.
    if (found == skills.end()) return;
    const DRMonsterSkill& row = *found->second;
    const Hit hit = MakeHit(&spider);
    // SkillApplyValue is a percentage: 150 yields 1.5 times the spider's attack.
    hit->Damage = ShareOf(row.SkillApplyValue * 0.01, spider.GetEnemyData().BaseData().Attack);
    const Vec3 position = spider.Object().Position();
    // Only the first range value shrinks with the spider: a value of 4 with a reach of 0.5 covers
    // 2.
    SkillUtility::UmbrellaDamage(
        {position, spider.Object().Forward(), row.SkillRange.at(0) * reach, row.SkillRange.at(1)}, hit,
        {Constant::Layer::PlayerLayerMask, row.SkillObject, BurstSkill, &spider.Object()});
    constexpr ResidueId pools[] = {SmallVenomPool, MiddleVenomPool, Residues::LargeVenomPool};
    // SplitCount doubles as the size index: 0 picks the small pool, 1 the middle and 2 the large
    // one. The clamp keeps other counts inside the array.
    ResidueBase::Create(pools[std::clamp(spider.GetEnemyData().SplitCount, 0, 2)], position, &spider,
                        Constant::Layer::PlayerLayerMask);
    The<EffectManager>().AddGameEffect(GameEffects::VenomPool, 5, position, {}, poolScale);
    spider.PlaySound(SpiderBurstsSound);
}

// Scales of the body and of its burst effect. First index: special enemy, elite. Second index: small, middle, large.
constexpr float BodyScales[2][3] = {{1.3f, 2, 2}, {0.4f, 0.6f, 1}},
                BurstScales[2][3] = {{0.2f, 0.5f, 1}, {0.2f, 0.55f, 1}};

}

// IsLarge picks the row and the remaining splits the column, so a special spider with one split
// left gets 0.5 and its children get 0.2.
template <class Base>
float DustSpider<Base>::BurstScale() const
{
    return BurstScales[IsLarge][std::clamp(RemainingSplits(), 0, 2)];
}

template <class Base>
void DustSpider<Base>::OnShow(engine::EntityData& data)
{
    auto& enemyData = dynamic_cast<EnemyData&>(data);
    // A special spider that enters the battle by itself counts as middle and can split once.
    // Children keep the count that Split gave them.
    if (!IsLarge && enemyData.BronType != EnemyBronType::SPLITOUT) enemyData.SplitCount = 1;
    // Must precede the base OnShow, which receives the finished data. A special spider with count
    // 1 gets scale 2, its children 1.3.
    enemyData.Scale = Vec3{1, 1, 1} * BodyScales[IsLarge][std::clamp(enemyData.SplitCount, 0, 2)];
    Base::OnShow(data);
}

template <class Base>
void DustSpider<Base>::OnHit(const Hit& hit)
{
    // The effect is replaced for this spider alone, so the shared hit must stay unchanged.
    const Hit hitCopy = hit->CopySelf();
    int& effect = hitCopy->HitEffectId;
    const bool isBlood = effect == InkSplashEffect || effect == GameEffects::BloodHit;
    if (!IsLarge) {
        hitCopy->HitEffectType = HitEffectType::HEAD;
        if (isBlood || effect == GameEffects::BulletHit) effect = ShellHitEffect;
    } else if (isBlood) {
        // One blood hit in five shows no effect; the others depend on whether the spider can still
        // split.
        effect = The<VisualRandom>().Percent(20) ? 0
                 : RemainingSplits() == 0        ? SmallSpiderHitEffect
                                                 : SpiderHitEffect;
    }
    Base::OnHit(hitCopy);
}

template <class Base>
// With the developer option IsOptimizesDead, the death of special spiders waits for the battle's next update.
void DustSpider<Base>::ProDead(const Hit& hit)
{
    if (IsLarge || !IsOn(&Test::TestComponent::IsOptimizesDead)) return Base::ProDead(hit);
    if (this->IsDeaded()) return;
    this->EnemyDie();
    // The queue entry refers to the spider, so Update skips it if the spider has gone by then. The
    // lambda keeps its own Hit for AfterDead.
    The<BoomDeathEffectManager>().AddDeadEffet({this, [this, hit] {
                                                    if (this->IsDeaded()) return; // a death may be queued twice
                                                    OnDead();
                                                    AfterDead(hit);
                                                }});
}

template <class Base>
void DustSpider<Base>::OnDead()
{
    if (IsBattleFinish()) return Base::OnDead(); // falls without bursting
    // Asked before the base OnDead, because death removes the skills. A spider killed in the air
    // does not split.
    if (!this->IsInAir() && this->Skills().IsCanUsedSkill(SplitSkill)) {
        // Children of a large spider come at once, those of a middle one after 0.6 to 0.9 s, as
        // Int excludes its upper bound.
        if (RemainingSplits() > 0) Split(*this, IsLarge ? 1 : 0, IsLarge ? 0 : float(The<Random>().Int(6, 10)) / 10);
        if (IsLarge) this->ShowEffect(SpiderBurstsEffect, 5, false, BurstScale());
    }
    Base::OnDead();
    // A shattered spider may have split above, but it spreads no venom.
    if (this->IsShattered()) return;
    SpreadVenom(*this, IsLarge ? 1 : BurstScale(), BurstScale());
    if (IsLarge && this->GetEnemyData().SkillDatas().contains(BurstSkill))
        this->ShowEffect(SpiderBurstsWithSkillEffect, 5);
}

template <class Base>
void DustSpider<Base>::AfterDead(const Hit& hit)
{
    // A large spider that cannot split keeps its body and dies like other elites.
    if (IsLarge && RemainingSplits() == 0) return Base::AfterDead(hit);
    if (this->IsShattered()) return; // the spider died while frozen: its behaviour tree hides it
    if (!IsLarge) {
        this->ShowEffect(this->DiedInAir ? SpiderTornApartInAirEffect : SpiderBurstsEffect, 10, true,
                         this->DiedInAir ? 1 : BurstScale());
        if (RemainingSplits() > 0) this->ShowEffect(SpiderDividesEffect, 5);
    }
    this->HideSelf(); // the burst effect and the smaller spiders replace the body
}

// The member definitions are in this source file, so other files can link only to the two variants
// instantiated here.
template class DustSpider<EliteEnemy>;
template class DustSpider<SpecialEnemy>;

// Makes the body visible when ModelShow is called; other operations go on to the base class.
bool Elite_DustSpider::OnCall(engine::Name operation, const engine::CallValues& values)
{
    if (operation != engine::Name("ModelShow")) return EliteEnemy::OnCall(operation, values);
    ShowBody(true);
    return true;
}

}
