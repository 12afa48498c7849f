#pragma once
#include "game/battle/actors/role_base.h"
#include "game/battle/tree_tasks.h"
#include "game/save/views/role_view.h"

namespace game {

// One cast of a hero: it marks him busy and tells that it begins, and takes all of that back when it ends. It belongs
// to the routine that plays it, so it ends however that ends.
class Cast {
public:
    Cast(RoleBase& role, int skillId, engine::SceneObject* target);
    Cast(Cast&& other) noexcept;
    ~Cast();
    void Begin(); // the glow of an ultimate; from now on its damage is counted

private:
    Ref<RoleBase> m_Role;
    int m_SkillId = 0, m_RoleId = 0, m_EntityId = 0;
    bool m_IsOpen = true, m_HasRecord = false;
};

// A skill that the tree casts when it is ready. The task is over at once; its routine plays on.
template <class Role, int SKILL_ID>
struct HeroSkill : Action<Role> {
    virtual bool UseSkill() = 0; // false: not now, and nothing has changed
    Status OnUpdate() override { return UseSkill() ? Status::Success : Status::Failure; }

protected:
    virtual Routine Play(Cast& cast) = 0;          // what a cast does, until its end
    bool StartCast(const TargetableObject* target) // none: it is for all
    {
        this->Run([this, cast = Cast(this->Self(), SKILL_ID, target ? &target->Object() : nullptr)]() mutable {
            return Play(cast);
        });
        return true;
    }
    const DRNewRoleSkill& Row() const { return this->Self().SkillRow(SKILL_ID); }
    float Chip(ChipType type) const { return this->Self().ChipManager().GetChipValue(SKILL_ID, type); }
    bool IsFree() const { return !this->Self().IsUsingSkill && this->Self().IsCanUltimateSkill(); }
};

// An effect at a place, turned as the hero looks.
void ShowSkillEffect(RoleBase& role, int effectId, float lifeTime, Vec3 position, bool isHis = false);

}
