#pragma once
#include "game/core/engine_names.h"

#include <functional>
#include <span>
#include <string>
#include <vector>

namespace engine {
class Animator;
}

namespace game {

struct LibraryEntry;

// Shows a floating message; FlyActive = false: removes it.
struct UIFlyTextEventArgs {
    std::string Content;
    bool FlyActive = false;
};

namespace CommonUtility {

// Calls `action` after a delay, even if the caller no longer exists. To stop it with the caller, use Scope::After.
Ref<engine::GameTimer> DelayExecute(float seconds, std::function<void()> action, bool useRealTime = false);
void FlyUIText(const std::string& content);

// All random functions below influence the game, whose balance depends on their exact rules.
int GetMathRandom(int min, int max);                         // `max` excluded; returns `min` if both are equal
int GetMathRandomLR(int min, int max);                       // random number from `min` to `max`, including `max`
bool IsPercentTrigger(float percent);                        // true with a chance of `percent` %
int GetRandomIndexByWeight(const std::vector<int>& weights); // returns an index; 0 if all weights are 0
// returns an item; throws if `library` is empty
const LibraryEntry& GetRandomByWeight(std::span<const LibraryEntry> library);
// Draws an id by weight. The first id is drawn slightly too often, and even if its weight is 0.
int GetWeightID(const std::vector<std::vector<int>>& idsAndWeights);

float AngleSigned(Vec3 from, Vec3 to, Vec3 axis); // angle from `from` to `to` around `axis`, in degrees
// Returns the length of the clip in seconds; 0: the clip does not exist.
float GetAnimatorLength(const engine::Animator& animator, const std::string& clip);
// Fills `path` with points on a Bézier curve from `from` to `to`. The point `from` is not included.
void GetBezier3Path(std::span<Vec3> path, Vec3 from, Vec3 control1, Vec3 control2, Vec3 to);
float GetRound(float number, int decimals);

int RoleId2RedTagId(int roleIndex, int redTagType);
int GetRoleId2Index(int roleId, int add, int pos);
std::string GetLocalizationImgUrl(const std::string& picture); // picture in the player's language

}
}
