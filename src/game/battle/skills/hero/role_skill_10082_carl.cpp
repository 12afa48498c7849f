/*
 * UseSkill searches for a group and stores its centre, and Play throws the bombs at that stored
 * target after a short wind-up.
 */
#include "game/battle/actors/role1008_carl.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/skills/hero/bomb_throw.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/data/rows/heroes.h"

namespace game {

namespace {

struct Potluck : SkillValues<Potluck, 10082> {
    float Push = 0, Range = 0, Bombs = 0;
    void Read(SkillReader& row) { row("Push", Push)("Bombs", Bombs)("range", Range); }
};

// Carl throws bombs at the largest group of enemies near him.
struct RoleSkill_10082 : HeroSkill<RoleSkill_10082, Role1008, Potluck> {
    bool UseSkill() override
    {
        // With no group in range the target is null and the cast does not start, so Play can rely
        // on a search that succeeded.
        m_Target = CanStart() ? FindGroupCentre(Self(), m_Numbers.Range) : nullptr;
        return m_Target && StartCast(m_Target.Get(), {.RecordsDamage = false});
    }

private:
    Routine Play(Cast&) override
    {
        const Hit hit = MakeHit(&Self());
        hit->Damage = Damage();
        hit->DamageType = DamageType::BOOM;
        hit->BoomNearFarRatio = 0.7f;
        hit->BackDis = m_Numbers.Push;
        hit->ObsDamageValue = Row().ObsDamageValue;
        // Range counts twice: as the search radius in UseSkill and again as a value of the throw.
        const BombThrow bombs{m_Numbers.Bombs, 0.8f, m_Numbers.Range, hit};
        co_await Seconds(0.5f);
        co_await ThrowBombs(Self(), m_Target, bombs);
    }

    // Carries the choice from UseSkill across the waits in Play.
    Ref<Enemy> m_Target;
};

}

}
