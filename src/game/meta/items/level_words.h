#pragma once
#include <string>

namespace game {

struct LevelWords { // of a feature that a player level opens or raises
    std::string Icon, Name, Content;
};
LevelWords WordsOf(int rewardType, int functionId);

}
