#pragma once
#include "game/core/engine_names.h"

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

    // Uploads the archive in the background; nothing before stage 1-5 is won. One upload at a time: a further one
    // follows with the newest progress.
    void UpLoadAllDbData();
    void UpLoadAllDbData(std::function<void(bool isSaved)> callBack); // by hand: the player waits for the answer
    void DownAllDbData(); // asks the player before it replaces the local progress
    // Uploads one module under its own name, without waiting for an answer. `data`: a JSON object, else it throws.
    static void UpLoadDbData(const std::string& data, const std::string& dBModule);

    // What the platform answers
    void UpLoadAllDataSuccess(bool isSuccess);
    void DealArchives(bool isSuccess, const std::string& archive);

    std::string Text() const;
    bool Restore(const std::string& archive, std::string& reason); // all of it, or nothing and why

private:
    void UpLoadAnswered(bool isSuccess);
    void Offer(const std::string& archive);
    void Take(const std::string& archive);
    static void TellFailure();

    std::vector<SavedBase*> m_Features;
    std::function<void(bool)> m_UpLoadCallBack; // null: no player waits
    bool m_IsUpLoadDue = false;                 // progress was made during the present upload
    Scope m_Scope;
};

}
