/*
 * Finds one object by its tag for a behaviour tree and stores it in Returntarget. TagFinder does
 * the common part: it clears the old result, collects the tagged objects and leaves the choice to
 * Choose, which the two tasks implement differently. RegisterTagFinders makes both known to the
 * trees.
 */
#include "engine/base/random.h"
#include "engine/world/world.h"
#include "game/battle/combat/areas.h"
#include "game/battle/tree_tasks.h"
#include "game/core/common_utility.h"
#include "game/core/constants.h"
#include "game/unused/lock_control.h"
#include "game/unused/register.h"

// Tasks that find targets by their tag.
namespace game {

namespace {

struct TagFinder : engine::Condition<SceneObject> {
    Shared<std::string> targetTag;
    Shared<Target> Returntarget;
    void Fields(Archive& a) override { a("targetTag", targetTag)("Returntarget", Returntarget); }
    bool Check() override
    {
        Returntarget = Target();
        // An empty tag succeeds with an empty target, while a tag that no object has fails.
        if (targetTag.Get().empty()) return true;
        const std::vector<SceneObject*> tagged = The<engine::World>().AllTagged(Name(targetTag.Get()));
        // Choose gets no empty list; both versions rely on that when they take the first element.
        Returntarget = Target(tagged.empty() ? nullptr : Choose(tagged));
        return bool(Returntarget.Get());
    }
    virtual SceneObject* Choose(const std::vector<SceneObject*>& tagged) = 0;
};

// Chooses the nearest target, but skips targets at which enough heroes aim already. After a skipped target, forgets
// the nearest target found so far, so a farther one later in the list can be chosen.
struct IsFindTag : TagFinder {
    SceneObject* Choose(const std::vector<SceneObject*>& tagged) override
    {
        float min = 0;
        size_t best = 0;
        for (size_t i = 0; i < tagged.size(); ++i) {
            const float distance = CommonUtility::GetRound(Distance(Owner().Position(), tagged[i]->Position()), 2);
            // 0 means that no distance counts yet. With distances 5, 3 and 8, where the second
            // target is full, min goes 5, 0, 8 and the third is chosen.
            if (min <= 0) min = distance;
            if (tagged[i]->Need<LockControl>().IsMaxLock()) {
                min = 0;
            } else if (distance <= min) {
                min = distance;
                best = i;
            }
        }
        // The first target with room always sets best, so best is full here just when all are.
        // Then a random one is taken in spite of the limit.
        if (tagged[best]->Need<LockControl>().IsMaxLock())
            best = size_t(The<engine::Random>().Int(0, std::max(int(tagged.size()) - 1, 1)));
        // Counts this choice, so that later searches can see how many aim at the target.
        ++tagged[best]->Need<LockControl>().LockCount;
        return tagged[best];
    }
};

struct FindObstructions : TagFinder { // prefers the target with the fewest enemies around it
    Shared<float> CheckRadius{4.f};
    void Fields(Archive& a) override
    {
        TagFinder::Fields(a);
        a("CheckRadius", CheckRadius);
    }
    SceneObject* Choose(const std::vector<SceneObject*>& tagged) override
    {
        SceneObject* best = tagged.front();
        int min = 9999;
        for (SceneObject* thing : tagged) {
            // 360 degrees make a full circle, so the direction of the object does not matter.
            const Sector around{thing->Position(), thing->Forward(), CheckRadius, 360};
            const int count = FindTargets(around, Constant::Layer::MonsterLayerMask).Count();
            // Equal counts keep the earlier object: 3, 1, 1 chooses the second.
            if (count < min) {
                min = count;
                best = thing;
            }
            // No count can be lower than 0, so the remaining searches are spared.
            if (count == 0) break;
        }
        return best;
    }
};

}

void RegisterTagFinders(engine::Tasks& tasks) { tasks.Add<IsFindTag, FindObstructions>(); }

}
