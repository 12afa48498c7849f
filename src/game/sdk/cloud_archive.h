#pragma once
#include "game/core/names.h"

#include <functional>
#include <string>
#include <vector>

namespace game {

class SavedBase;

// The player's whole progress as one text, which the platform keeps for his other machines.
class CloudArchive {
public:
    static constexpr const char* GameData = "GameData"; // its name there

    void Begin(std::vector<SavedBase*> features); // whose records it holds, in its order

    // There is none before stage 1-5 is won.
    void UpLoadAllDbData();                                           // beside the game; nobody is told
    void UpLoadAllDbData(std::function<void(bool isSaved)> callBack); // by hand: the player waits for the answer
    void DownAllDbData(); // asks him before it takes the place of what is here

    // What the platform answers
    void UpLoadAllDataSuccess(bool isSuccess);
    void DealArchives(bool isSuccess, const std::string& archive);

    std::string Text() const;
    bool Restore(const std::string& archive, std::string& reason); // all of it, or nothing and why

private:
    void Take(const std::string& archive);
    static void TellFailure();

    std::vector<SavedBase*> m_Features;
    std::function<void(bool)> m_UpLoadCallBack; // of the player who waits
    Scope m_Scope;
};

}
