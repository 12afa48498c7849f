#pragma once
#include <string>

namespace game {

struct VOFunctionInfo { // a feature that a player level opens or raises
    VOFunctionInfo(int rewardType, int functionId);
    std::string FunctionIcon, Name, Content;
};

}
