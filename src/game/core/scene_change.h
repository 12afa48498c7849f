#pragma once
#include "game/core/engine_names.h"
#include "game/core/loading_page.h"
#include "game/core/question.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace game {

enum class UIFormId;

// A scene that fetches art of its own answers yes until LoadSceneResCompleteArgs.
inline const Question<bool()> IsSceneArtComing{"IsSceneArtComing", false};

struct SceneChange {
    std::optional<game::Cover> Cover; // none: the launch page still lies over everything
    std::vector<UIFormId> Close;
    float FadeSounds = 0;          // seconds
    std::function<void()> Cleared; // nothing of the old scene is shown any more
    std::string Load;              // name of the scene
    bool TellProgress = false;     // by LoadingFormUpdateProgressEventArgs
};

// Covers the screen, clears away, unloads what is there, loads the next scene with its art. `failures` says what is
// missing; it must live as long as the routine.
Routine ChangeScene(SceneChange change, std::vector<std::string>& failures);

}
