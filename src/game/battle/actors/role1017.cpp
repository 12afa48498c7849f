/*
 * Lays bombs one unit ahead of the hero instead of shooting at a target. Fire asks
 * GetNextPutPostion for the place and IsCanPutPosition whether it is free, then hands a hit from
 * MakeBomb to the weapon. OnShow and GetAddChipAttr supply the numbers of the skill Tantrum.
 */
#include "game/battle/actors/role1017.h"

#include "game/battle/combat/weapon.h"
#include "game/battle/skills/hero/skills_1017.h"
#include "game/core/test_component.h"

#include <algorithm>

namespace game {

void Role1017::OnShow(engine::EntityData& data)
{
    RoleBase::OnShow(data);
    Bombs.clear();
    SetReach(GetRoleData().GetWeaponRange() + 5); // toys can wait
    if (Skills().HasSkill(Tantrum::Skill))
        Init50PerSkill(SkillRow(Tantrum::Skill), {}, ReadSkill<Tantrum>(*this).Sooner.Share());
}

float Role1017::GetAddChipAttr(AttributeTypeEnum, int skillId) const
{
    return skillId == Tantrum::Skill ? ReadSkill<Tantrum>(*this).Harder.Share() : 0;
}

Vec3 Role1017::GetNextPutPostion() const
{
    const engine::SceneObject& face = GetRoleAngleGameObj();
    return face.Position() + face.Forward();
}

bool Role1017::IsCanPutPosition(Vec3 place) const
{
    constexpr float boomSacingDistance = 0.8f;
    // With no bombs, every place is free; a bomb exactly 0.8 away does not block it.
    return std::none_of(Bombs.begin(), Bombs.end(), [place](const BoomInfo& bomb) {
        return Distance(bomb.position, place) < boomSacingDistance;
    });
}

bool Role1017::Fire()
{
    auto* toys = dynamic_cast<Weapon10170*>(MainWeapon());
    if (The<Test::TestComponent>().RoleStopFire || !toys || IsDead() || IsUsingSkill() ||
        !IsCanPutPosition(GetNextPutPostion()))
        return false;
    AnimController().FireTrigger();
    toys->PutBombLater(MakeBomb());
    return true;
}

Hit Role1017::MakeBomb()
{
    // The cast cuts off the fraction: attack 50 with an effect of 0.25 gives 62.5, so 62.
    const Hit hit = MakeShot(int((1 + Get50PerSkillEffect()) * float(GetRoleData().Attack())));
    hit->DamageType = DamageType::BOOM;
    hit->PenetrateNumber = 1;
    hit->BackDis = 0;
    hit->BoomRaduis = ReadSkill<MindYourStep>(*this).Range;
    return hit;
}

}
