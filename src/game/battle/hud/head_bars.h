#pragma once
#include "game/battle/hud/fly_text_controller.h"
#include "game/battle/hud/hp_controller.h"
#include "game/core/engine_names.h"

#include <vector>

namespace engine {
class SceneObject;
}

namespace game {

class TargetableObject;
struct BuildingBarEventArgs;

// Stores the HP bars, armour points and numbers above fighters for the whole battle. The battle form draws them.
class HeadBars {
public:
    struct Head {
        Ref<TargetableObject> Owner;
        float Height = 2;
        bool HasBar = false;
        HPController Bar;
        int Durability = 0, DurabilityCount = 0; // armour points: current and maximum number
        FlyTextController Texts;
        Vec3 Top() const; // position of the HP bar
        bool IsBarShown() const;
    };
    struct Building { // a building or vehicle with an HP bar
        Ref<const engine::SceneObject> Owner;
        float Height = 3;
        HPController Bar;
        Vec3 Top() const;
    };
    struct FlyingText { // a number or "Miss" above a fighter, which the battle form has not shown yet
        Vec3 Position;
        FlyTextData Text;
        Ref<TargetableObject> Owner;
    };

    void Init(Scope& battle);
    void Update(float elapsed);

    const std::vector<Head>& Heads() const { return m_Heads; }
    const std::vector<Building>& Buildings() const { return m_Buildings; }
    std::vector<FlyingText>& NewTexts() { return m_NewTexts; } // numbers to show; the battle form clears the list

private:
    Head& HeadOf(const Ref<TargetableObject>& owner);
    void Show(const BuildingBarEventArgs& event);
    std::vector<Head> m_Heads;
    std::vector<Building> m_Buildings;
    std::vector<FlyingText> m_NewTexts;
};

}
