/*
 * Lays bombs in front of the hero: Fire puts one a single unit ahead, and the fan gives places two
 * units away for callers that lay several. Both kinds of place are tested by IsCanPutPosition
 * against the shared list Bombs. m_BoomIndex remembers the place in the fan that was returned
 * last, until the hero moves or is shown again.
 */
#include "game/battle/actors/role1017_lycuris.h"

#include "game/battle/combat/weapon.h"
#include "game/battle/skills/hero/skills_1017_lycuris.h"
#include "game/core/enums/fighting.h"
#include "game/core/test_component.h"

#include <algorithm>

namespace game {

void Role1017::OnShow(engine::EntityData& data)
{
    RoleBase::OnShow(data);
    Bombs.clear();
    m_BoomIndex = 0;
    if (Skills().HasSkill(Tantrum::Skill))
        Init50PerSkill(SkillRow(Tantrum::Skill), {}, ReadSkill<Tantrum>(*this).ExtraHpLimit.Share());
}

float Role1017::GetAddChipAttr(AttributeTypeEnum, int skillId) const
{
    return skillId == Tantrum::Skill ? ReadSkill<Tantrum>(*this).ExtraAttack.Share() : 0;
}

Vec3 Role1017::GetNextPutPostion() const
{
    const engine::SceneObject& model = GetRoleAngleGameObj();
    return model.Position() + model.Forward();
}

bool Role1017::IsCanPutPosition(Vec3 position) const
{
    constexpr float boomSacingDistance = 0.8f;
    return std::none_of(Bombs.begin(), Bombs.end(), [position](const BoomInfo& bomb) {
        return Distance(bomb.position, position) < boomSacingDistance;
    });
}

std::array<Role1017::BombPlacement, 5> Role1017::GetPutBoomPositions() const
{
    constexpr float Reach = 2;
    const engine::SceneObject& model = GetRoleAngleGameObj();
    // Neighbouring places are 36 degrees apart at radius 2, so about 1.24 lies between them, and a
    // toy on one does not block the next under the 0.8 limit. The order here is the order of the
    // search.
    std::array<BombPlacement, 5> placements{{{{}, -36}, {{}, 0}, {{}, -72}, {{}, 36}, {{}, 72}}};
    for (BombPlacement& placement : placements)
        placement.Position = model.Position() + engine::Euler(0, placement.Angle, 0) * model.Forward() * Reach;
    return placements;
}

std::optional<Role1017::BombPlacement> Role1017::SetBoomPutDowmPositionAndAngele()
{
    const auto placements = GetPutBoomPositions();
    // A search starts at the place returned last, so that place comes again while no toy lies near
    // it. After index 4 it starts at 0.
    if (m_BoomIndex + 1 >= placements.size()) m_BoomIndex = 0;
    for (size_t i = m_BoomIndex; i < placements.size(); ++i) {
        if (IsCanPutPosition(placements[i].Position)) {
            m_BoomIndex = i;
            return placements[i];
        }
    }
    return {};
}

void Role1017::OnMoveStateChange()
{
    // The fan moves with the model, so progress through the old places means nothing once she
    // walks.
    if (IsMoving()) m_BoomIndex = 0;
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
    // An effect of 0.2 makes a share of 1.2 of the attack.
    const Hit hit = MakeShotHit(ShareOf(1 + Get50PerSkillEffect(), GetRoleData().Attack()));
    hit->DamageType = DamageType::BOOM;
    hit->PenetrateNumber = 1;
    hit->BackDis = 0;
    hit->BoomRaduis = ReadSkill<MindYourStep>(*this).Range;
    return hit;
}

}
