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

struct Weighted;

// Fired for the floating tip: shown with a text, taken away without.
struct UIFlyTextEventArgs {
    std::string Content;
    bool FlyActive = false;
};

namespace CommonUtility {

// Outlives whoever asked; what should end with its scope is a scope's After.
Ref<engine::GameTimer> DelayExecute(float seconds, std::function<void()> action, bool useRealTime = false);
void FlyUIText(const std::string& content);

// Draws that decide something. Balance hangs on their exact rules.
int GetMathRandom(int min, int max);                                     // max excluded; min when they are equal
int GetMathRandomLR(int min, int max);                                   // max included
bool IsPercentTrigger(float percent);                                    // 0 never, 100 always
int GetRandomIndexByWeight(const std::vector<int>& weights);             // by share; 0 when there is nothing to pick
const Weighted& GetRandomByWeight(std::span<const Weighted> library);   // likewise; an empty one is an error
int GetWeightID(const std::vector<std::vector<int>>& idsAndWeights);     // favours the first; weight 0 may win

float AngleSigned(Vec3 from, Vec3 to, Vec3 axis);                                   // degrees
float GetAnimatorLength(const engine::Animator& animator, const std::string& clip); // seconds; 0 without that clip
void GetBezier3Path(std::span<Vec3> path, Vec3 from, Vec3 control1, Vec3 control2, Vec3 to); // without `from`
float GetRound(float number, int decimals);

int RoleId2RedTagId(int roleIndex, int redTagType);
int GetRoleId2Index(int roleId, int add, int pos);
std::string GetLocalizationImgUrl(const std::string& picture); // in the player's language

}
}
