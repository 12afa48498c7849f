#pragma once
#include "game/core/engine_names.h"
#include "game/core/loading_page.h"
#include "game/core/query.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace game {

enum class UIFormId;

// True while the scene still loads its own additional objects. It sends LoadSceneResCompleteArgs when they are
// loaded.
inline const Query<bool()> IsSceneArtLoading{"IsSceneArtLoading", false};

struct SceneChange {
    std::optional<game::Cover> Cover; // cover to show; empty: the launch page still covers the screen
    std::vector<UIFormId> FormsToClose;
    float SoundFadeTime = 0;        // seconds in which the sounds of the old scene fade out
    std::function<void()> OnHidden; // called when the old scene is no longer visible
    std::string SceneName;          // name of the scene to load
    bool ReportsProgress = false;   // true: sends LoadingFormUpdateProgressEventArgs while loading
};

// Covers the screen, unloads the current scene, and loads the next one with all its objects. Afterwards `failures`
// lists what could not be loaded. `failures` must exist as long as the routine.
Routine ChangeScene(SceneChange change, std::vector<std::string>& failures);

}
