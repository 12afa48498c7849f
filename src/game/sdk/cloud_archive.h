#pragma once
#include "game/core/engine_names.h"

#include <functional>
#include <string>
#include <vector>

namespace game {

class SavedBase;

// The player's whole progress as one text, stored on the platform for the player's other devices.
class CloudArchive {
public:
    static constexpr const char* GameData = "GameData"; // name of the archive on the platform

    void Begin(std::vector<SavedBase*> features); // the archive holds the features' modules in this order

    // Uploads the archive in the background. Does nothing before stage 1-5 is won. If the progress changes during an
    // upload, another upload follows with the newest data.
    void UpLoadAllDbData();
    // Uploads the archive at the player's request, and passes the result to `callBack`.
    void UpLoadAllDbData(std::function<void(bool isSaved)> callBack);
    void DownAllDbData(); // asks the player before replacing the local progress
    // Uploads one module under its own name and ignores the result. Throws if `data` is not a JSON object.
    static void UpLoadDbData(const std::string& data, const std::string& dBModule);

    // UpLoadAllDataSuccess is called at the end of an upload, DealArchives at the end of a download.
    void UpLoadAllDataSuccess(bool isSuccess);
    void DealArchives(bool isSuccess, const std::string& archive);

    std::string Text() const;
    // Restores all modules and settings. False: nothing has changed, and `reason` says why.
    bool Restore(const std::string& archive, std::string& reason);

private:
    void FinishUpload(bool isSuccess);
    void AskToRestore(const std::string& archive);
    void RestoreAndRestart(const std::string& archive);
    static void ShowFailure();

    std::vector<SavedBase*> m_Features;
    std::function<void(bool)> m_UpLoadCallBack; // null: the upload was not started by the player
    bool m_IsUpLoadDue = false;                 // true: the progress has changed since the current upload began
    Scope m_Scope;
};

}
