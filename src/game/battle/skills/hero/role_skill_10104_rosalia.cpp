/*
 * Rosalia helps all living heroes first and then strikes the enemies around her in two steps. Play
 * does this in one pass: it clears and adds buffs, collects the enemies once, and calls Strike
 * twice on that same list.
 */
#include "game/battle/actors/role1010_rosalia.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/searches.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/core/asset_ids.h"
#include "game/core/enums/buffs.h"
#include "game/core/sounds.h"
#include "game/data/rows/heroes.h"

namespace game {

constexpr GameEffectId WindowOpensEffect = 101008;
constexpr GameSoundId WindowOpensSound = 21005;

namespace {

struct FreshAir : SkillValues<FreshAir, 10104> {
    float Range = 0, Push = 0;
    void Read(SkillReader& row) { row("range", Range)("Push", Push); }
};

// Rosalia removes harmful buffs from all heroes. Then she pushes back ordinary enemies around her and damages them.
struct RoleSkill_10104 : HeroSkill<RoleSkill_10104, Role1010, FreshAir> {
    bool UseSkill() override
    {
        return CanStart() && StartCast(nullptr, {.ReportsStart = false, .ReportsEnd = false, .RecordsDamage = false});
    }

private:
    Routine Play(Cast& cast) override
    {
        Role1010& role = Self();
        PlayGameSound(WindowOpensSound);
        ShowSkillEffect(role, WindowOpensEffect, 3, role.Object().Position());
        const Roles friends = The<BattleManager>().BattleRoleGroup().GetAllAliveRoles();
        for (RoleBase* hero : friends) {
            // The removal comes before the row's buffs are added, so it cannot take away one that
            // this cast has just given.
            hero->Buffs().RemoveBuff(BuffCategory::DEBUFF);
            for (const int buff : Row().SkillBuff) hero->AddBuff(&role, buff);
        }
        // References rather than plain pointers, because the list is used again after a wait, when
        // some of the enemies may be gone.
        engine::PooledVector<Ref<Enemy>> near;
        for (Enemy* enemy :
             SkillUtility::FindEnemyListSortByDistance(role.Object().Position(), m_Numbers.Range, false, true))
            near.emplace_back(enemy);
        if (!near.empty()) {
            // The first strike deals a damage of 1 and carries the push and the lift. The second
            // carries the real damage and no push: with a Damage of 200 the two hits hold 1 and
            // 200. As the list is not searched anew, enemies pushed out of range are still hit.
            Strike(near, 1, m_Numbers.Push, 2);
            co_await Seconds(0.15f);
            Strike(near, Damage(), 0, 0);
        }
        co_await Seconds(0.5f);
    }

    void Strike(std::span<const Ref<Enemy>> enemies, int damage, float back, float up) const
    {
        const Hit hit = MakeHit(&Self());
        hit->Damage = damage;
        hit->DamageType = DamageType::NORMAL;
        hit->BackDis = back;
        hit->UpDis = up;
        for (const Ref<Enemy>& enemy : enemies) {
            // Checked at each strike, since an enemy can die or become invincible between the two.
            if (enemy && enemy->IsValidTarget() && !enemy->IsInvincible()) enemy->ApplyDamage(hit);
        }
    }
};

}

}
