#pragma once
#include "game/save/views/item_view.h"
#include "game/save/views/role_view.h"

#include <functional>
#include <vector>

// Data passed to Open for the recruiting pages.
namespace game {

// Heroes that the player has received.
struct RecruitGetRoleFormData {
    std::vector<VONewRoleInfo> VORoleInfos; // IsNewGain: the player did not own the hero before
    std::function<void()> CallBack;         // called once, after the last hero was shown
};

struct OpenBoxFormData {
    std::function<void()> CallBack;          // called once, when the box is open
    std::vector<VOUIItemInfo> VOUIItemInfos; // box content; its best quality sets the colour of the box's light
};

// Shows the heroes among these rewards one by one, then calls `then`. If there are no heroes, calls it at once.
void RevealHeroes(const std::vector<VOUIItemInfo>& rewards, std::function<void()> then);

}
