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

// What floats over the fighters: bars, pips of defence, numbers. Kept for the whole battle; the battle form draws it.
class ActorHeads {
public:
    struct Head {
        Ref<TargetableObject> Owner;
        float Height = 2;
        bool HasBar = false;
        HPController Bar;
        int Durability = 0, DurabilityCount = 0; // pips left and in all
        FlyTextController Texts;
        Vec3 Top() const; // where the bar hangs
        bool IsBarShown() const;
    };
    struct Building { // that is worth a bar
        Ref<const engine::SceneObject> Owner;
        float Height = 3;
        HPController Bar;
        Vec3 Top() const;
    };
    struct Flying { // for the form to take
        Vec3 From;
        FlyTextData Text;
        Ref<TargetableObject> Owner;
    };

    void Init(Scope& battle);
    void Update(float elapsed);

    const std::vector<Head>& Heads() const { return m_Heads; }
    const std::vector<Building>& Buildings() const { return m_Buildings; }
    std::vector<Flying>& Released() { return m_Released; } // since it was last emptied

private:
    Head& HeadOf(const Ref<TargetableObject>& owner);
    void Show(const BuildingBarEventArgs& event);
    std::vector<Head> m_Heads;
    std::vector<Building> m_Buildings;
    std::vector<Flying> m_Released;
};

}
