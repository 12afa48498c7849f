/*
 * Connects the pause window's two buttons and switches game clock and game sound together. Both
 * buttons resume the game before closing the form, and giving up then calls the callback from the
 * form's data.
 */
#include "game/battle/hud/pause_form.h"

#include "engine/base/clock.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/hud/battle_form_data.h"
#include "game/core/asset_ids.h"
#include "game/core/form_ids.h"
#include "game/core/setting_manager.h"

namespace game {

constexpr UISoundId ResumeSound = 20301;
constexpr UISoundId GiveUpSound = 20302;

void PauseForm::Bind()
{
    BindClick("window.botton_pause_Return", ResumeSound, [this] {
        PauseGame(false);
        Close();
    });
    BindClick("window.botton_pause_GiveUp", GiveUpSound, [this] {
        PauseGame(false);
        The<BattleManager>().PlayBgMusic(false);
        const auto* data = Data<PauseFormData>();
        // Copied before Close, so that the call below does not depend on the form's data.
        const auto skip = data ? data->SkipCallBack : nullptr;
        Close();
        if (skip) skip();
    });
}

void PauseForm::PauseGame(bool isPause)
{
    The<SettingManager>().SetGameSoundActive(!isPause);
    isPause ? The<engine::Clock>().Pause() : The<engine::Clock>().Resume();
}

void PauseForm::CloseIfOpen()
{
    auto& forms = The<engine::Forms>();
    for (const UIFormId id : {UIFormId::PauseForm, UIFormId::TrialLandPauseForm}) {
        // Opening the form is what pauses the game, so a form that is still waiting to open needs
        // no resume.
        if (forms.Find(id)) PauseGame(false);
        if (forms.Has(id)) forms.Close(id); // also if it opens in the next frame
    }
}

}
