#pragma once
#include "game/save/views/item_view.h"
#include "game/save/views/role_view.h"

#include <functional>
#include <vector>

// What the forms of recruiting are opened with.
namespace game {

struct RecruitGetRoleFormData {             // somebody has come
    std::vector<VONewRoleInfo> VORoleInfos; // IsNewGain: nobody knew him before
    std::function<void()> CallBack;         // when the last one was seen; once
};

struct OpenBoxFormData {
    std::function<void()> CallBack;          // when it is open
    std::vector<VOUIItemInfo> VOUIItemInfos; // in it: the best gives the colour
};

// Shows the heroes among these rewards, if there are any, and goes on after the last.
void RevealHeroes(const std::vector<VOUIItemInfo>& rewards, std::function<void()> then);

}
