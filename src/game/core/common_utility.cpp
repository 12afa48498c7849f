/*
 * Collects small helpers for delayed calls, random draws, geometry and the ids of heroes. The
 * random functions all end in GetMathRandom, which uses the one shared engine::Random, so each
 * draw advances the same sequence.
 */
#include "game/core/common_utility.h"

#include "engine/app/texts.h"
#include "engine/base/random.h"
#include "engine/motion/animator.h"
#include "game/core/enums/heroes.h"
#include "game/data/cell_readers.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace game::CommonUtility {

namespace {
// One shared object owns the scope of the timers, which is why they outlive their callers.
struct DelayedCalls {
    Scope TimerScope;
};
}

// `action` must not refer to objects that can be gone when the time is up. An empty function is
// allowed and does nothing.
Ref<engine::GameTimer> DelayExecute(float seconds, std::function<void()> action, bool useRealTime)
{
    return The<DelayedCalls>().TimerScope.After(
        seconds,
        [action = std::move(action)] {
            if (action) action();
        },
        useRealTime ? engine::Time::Real : engine::Time::Game);
}

void FlyUIText(const std::string& content) // managers report errors as text keys, other callers pass the text itself
{
    Fire(UIFlyTextEventArgs{The<engine::Texts>().Has(content) ? engine::Text(content) : content, true});
}

int GetMathRandom(int min, int max) { return The<engine::Random>().Int(min, max); }
int GetMathRandomLR(int min, int max) { return The<engine::Random>().Int(min, max + 1); }
// Compares with a whole number from 0 to 99, so fractions act like the next higher percentage:
// 12.5 is true for 0 to 12, which is 13 %. From 100 upwards the result is always true, at 0 or
// below never.
bool IsPercentTrigger(float percent) { return float(GetMathRandom(0, 100)) < percent; }

// Decides entry by entry, each time against the weight that is still left. With weights 1 and 3,
// the first entry wins in 1 of 4 cases; otherwise 3 remain and the second wins for certain. An
// empty list also gives 0, so callers that index with the result must check for it first.
template <class List, class F>
static size_t DrawByWeight(const List& list, F weight)
{
    int remaining = 0;
    for (const auto& entry : list) remaining += weight(entry);
    for (size_t i = 0; i < list.size(); ++i) {
        if (GetMathRandom(0, remaining) < weight(list[i])) return i;
        remaining -= weight(list[i]);
    }
    return 0;
}

int GetRandomIndexByWeight(const std::vector<int>& weights)
{
    return int(DrawByWeight(weights, [](int weight) { return weight; }));
}

const LibraryEntry& GetRandomByWeight(std::span<const LibraryEntry> library)
{
    if (library.empty()) engine::Fail("cannot draw from an empty library");
    return library[DrawByWeight(library, [](const LibraryEntry& entry) { return entry.Weight; })];
}

int GetWeightID(const std::vector<std::vector<int>>& idsAndWeights)
{
    if (idsAndWeights.empty()) return 0;
    int sum = 0;
    // Entries without exactly two numbers count as weight 0 here and are skipped below; both loops
    // must treat them alike.
    for (const auto& entry : idsAndWeights) sum += entry.size() == 2 ? entry[1] : 0;
    int drawn = GetMathRandom(0, sum);
    for (const auto& entry : idsAndWeights) {
        if (entry.size() != 2) continue;
        // The comparison includes equality. With weights 1 and 3, `drawn` is 0 to 3: 0 and 1
        // choose the first entry, 2 and 3 the second.
        if (entry[1] >= drawn) return entry[0];
        drawn -= entry[1];
    }
    // Reached if no entry has two numbers; throws if the first entry is empty.
    return idsAndWeights.front().at(0);
}

// The result lies between -180 and 180. From (1,0,0) to (0,1,0) around (0,0,1) it is atan2(1, 0),
// which is 90. `axis` should have length 1, as its length distorts the angle.
float AngleSigned(Vec3 from, Vec3 to, Vec3 axis)
{
    return engine::Degrees(std::atan2(Dot(axis, Cross(from, to)), Dot(from, to)));
}

float GetAnimatorLength(const engine::Animator& animator, const std::string& clip)
{
    return animator.Length(Name(clip));
}

void GetBezier3Path(std::span<Vec3> path, Vec3 from, Vec3 control1, Vec3 control2, Vec3 to)
{
    for (size_t i = 0; i < path.size(); ++i) {
        // Four points get t = 0.25, 0.5, 0.75 and 1, so the last one is `to`.
        const float t = float(i + 1) / float(path.size()), u = 1 - t;
        path[i] = from * (u * u * u) + control1 * (3 * t * u * u) + control2 * (3 * t * t * u) + to * (t * t * t);
    }
}

float GetRound(float number, int decimals) // rounds halves away from zero
{
    const double scale = std::pow(10.0, decimals);
    return float(std::round(double(number) * scale) / scale);
}

// Each role has a block of 10000 ids: index 2 and type 5 give 30005. Types must stay below 10000,
// or they run into the next role's block.
int RoleId2RedTagId(int roleIndex, int redTagType) { return roleIndex * 10000 + 10000 + redTagType; }

// The order of `heroes` determines the result: Daisy gives `add` + 2. Rosalia uses `pos` instead
// of `add`, and an unknown hero gives -1 whatever `add` is.
int GetRoleId2Index(int roleId, int add, int pos)
{
    static constexpr int heroes[] = {HeroId::Daric, HeroId::Jarrow, HeroId::Daisy,
                                     HeroId::MrV,   HeroId::Carl,   HeroId::Talon};
    if (roleId == HeroId::Rosalia) return pos + 80;
    const auto found = std::find(std::begin(heroes), std::end(heroes), roleId);
    return found == std::end(heroes) ? -1 : add + int(found - heroes);
}

std::string GetLocalizationImgUrl(const std::string& picture)
{
    return Format("Location/{0}_{1}", picture, engine::PictureSuffix(The<engine::Texts>().CurrentLanguage()));
}

}
