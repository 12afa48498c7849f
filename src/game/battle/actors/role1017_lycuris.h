#pragma once
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/bombs.h"

#include <array>
#include <optional>

namespace game {

// Lycuris. Does not shoot: places toys that explode near enemies, and throws toys that move by themselves.
class Role1017 : public RoleBase, public IBombOwner {
public:
    using RoleBase::Fire;
    bool Fire() override;
    Vec3 GetNextPutPostion() const;             // position of the next toy
    bool IsCanPutPosition(Vec3 position) const; // false: another toy is too close

    // A position for a toy. Skills that place several toys use five positions, arranged as a fan in front of Lycuris.
    struct BombPlacement {
        Vec3 Position;
        float Angle = 0; // degrees to the right of the model's direction
    };
    std::array<BombPlacement, 5> GetPutBoomPositions() const;
    std::optional<BombPlacement> SetBoomPutDowmPositionAndAngele(); // next free position; empty: all are occupied
    void SkillTest();                                               // for developers, see game/unused/skill_test.cpp

protected:
    void OnShow(engine::EntityData& data) override;
    float GetAddChipAttr(AttributeTypeEnum type, int skillId) const override;

    void OnMoveStateChange() override;

private:
    Hit MakeBomb();
    size_t m_BoomIndex = 0; // index in GetPutBoomPositions() where the next search for a free position starts
};

}
