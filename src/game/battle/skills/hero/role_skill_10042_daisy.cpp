/*
 * Drops blocks of ice one after the other, and for each one searches again for the best group of
 * enemies. The skill decides about target, damage and buffs at the moment of launch and packs them
 * into the bullet data. The bullet then works on its own: it waits, hits the enemies around its
 * own position and hides itself. The skill does not wait for the bullets, so their timing and the
 * pause between launches are independent.
 */
#include "engine/base/random.h"
#include "game/battle/actors/role1004_daisy.h"
#include "game/battle/combat/bullet.h"
#include "game/battle/combat/effect_controls.h"
#include "game/battle/combat/searches.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/core/asset_ids.h"
#include "game/core/sounds.h"
#include "game/data/rows/heroes.h"

namespace game {

constexpr GameEffectId HailstoneEffect = 100408;
constexpr GameSoundId HailSound = 20402;

namespace {

struct Hail : SkillValues<Hail, 10042> {
    int Rockets = 0;
    int ExtraSeconds = 0; // seconds added to the skill's freezing buffs
    float Range = 0;      // metres: enemies this near to each other are one group
    void Read(SkillReader& row)
    {
        row("Rockets", Rockets, ChipType::Daisy_10042_AddBoomNum)(ChipType::Daisy_10042_AddIceTime, ExtraSeconds);
        row("range", Range, {}, TalentTypeEnum::AddSkillIceScope_1004);
    }
};

// A falling block of ice. It deals damage once, 0.2 s after it appears.
class BulletIceRocket : public BulletBase {
    void OnShow(engine::EntityData& data) override
    {
        BulletBase::OnShow(data);
        if (auto* control = Object().FindInChildren<EffectRocket1004Control>()) control->Init(Data());
        // The hit is copied into the callback, and the enemies are searched only when the time is
        // up. An enemy that walks in during these 0.2 s is hit, one that walks out is not.
        m_Scope.After(0.2f, [this, hit = Data().Damage] {
            for (Enemy* enemy : SkillUtility::FindEnemyListSortByDistance(Object().Position(), 5, true, true))
                enemy->ApplyDamage(hit);
        });
        // LifeTime has to be longer than the 0.2 s above so that the damage comes before the
        // rocket hides. Launch sets 3 s.
        m_Scope.After(Data().LifeTime, [this] { HideSelf(); });
    }
};

// Daisy drops one rocket of ice per second, each on the largest group of enemies that are not frozen.
struct RoleSkill_10042 : HeroSkill<RoleSkill_10042, Role1004, Hail> {
    bool UseSkill() override
    {
        // The target found here only decides whether the skill may start; Launch looks for its
        // own.
        const Enemy* target = CanStart() ? FindGroupCentre(m_Numbers.Range) : nullptr;
        return target && StartCast(target);
    }

private:
    Enemy* FindGroupCentre(float radius) const
    {
        const Vec3 position = Self().Object().Position();
        Enemies near = SkillUtility::FindEnemyListSortByDistance(position, radius, true, false);
        const float farthest = Row().SkillCastDistance;
        // The radius serves both for the search around Daisy and for the size of a group, so the
        // cast distance is applied separately. With a radius of 8 and a cast distance of 6, an
        // enemy 7 m away is dropped here.
        std::erase_if(near,
                      [&](const Enemy* enemy) { return Distance(enemy->Object().Position(), position) > farthest; });
        return SkillUtility::FindMaxHitEnemy(near, radius);
    }

    Routine Play(Cast& cast) override
    {
        cast.Begin();
        co_await Seconds(0.5f);
        for (int i = 0; i < m_Numbers.Rockets; ++i) {
            Launch();
            // The pause also follows the last rocket: three rockets take 0.5 + 3 * 1 + 0.3 = 3.8
            // s.
            co_await Seconds(1);
        }
        co_await Seconds(0.3f);
    }

    void Launch()
    {
        Role1004& role = Self();
        const DRNewRoleSkill& row = Row();
        const Enemy* target = FindGroupCentre(row.SkillRange);
        const Hit hit = MakeHit(&role);
        hit->Damage = Damage();
        hit->SkillId = SKILL_ID;
        engine::PooledVector<int> buffs; // buffs added to the target, chosen by their probability
        // Buffs and probabilities are paired by index. The shorter list sets the limit, so with
        // three buffs and two probabilities the third buff is never added.
        for (size_t i = 0; i < std::min(row.SkillBuff.size(), row.SkillBuffAddRate.size()); ++i) {
            // Each buff is drawn separately, once per rocket. Enemies hit by the same rocket share
            // the hit and therefore the result.
            if (The<engine::Random>().Percent(float(row.SkillBuffAddRate[i]))) buffs.push_back(row.SkillBuff[i]);
        }
        hit->BuffList = role.FreezeBuffs(buffs, float(m_Numbers.ExtraSeconds));
        auto rocket = engine::MakePooled<BulletNormalData>(HailstoneEffect);
        // A group may have vanished since the cast began. The rocket is then not cancelled but
        // falls where Daisy stands.
        rocket->Position =
            target ? target->Object().Position() + target->Object().Forward() : role.Object().Position();
        rocket->LifeTime = 3;
        rocket->Damage = hit;
        The<engine::Entities>().Show<BulletIceRocket>(rocket);
        PlayGameSound(HailSound);
    }
};

}

}
