#pragma once
#include <string>

namespace game {

struct VOFunctionInfo { // a feature that a player level unlocks or upgrades
    VOFunctionInfo(int rewardType, int functionId);
    std::string FunctionIcon, Name, Content;
};

}
