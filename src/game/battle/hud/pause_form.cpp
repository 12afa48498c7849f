#include "game/battle/hud/pause_form.h"

#include "engine/base/clock.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/hud/battle_form_data.h"
#include "game/core/form_ids.h"
#include "game/core/setting_manager.h"

namespace game {

void PauseForm::Bind()
{
    Click("window.botton_pause_Return", 20301, [this] {
        PauseGame(false);
        Close();
    });
    Click("window.botton_pause_GiveUp", 20302, [this] {
        PauseGame(false);
        The<BattleManager>().PlayBgMusic(false);
        const auto* data = Data<PauseFormData>();
        const auto skip = data ? data->SkipCallBack : nullptr;
        Close();
        if (skip) skip();
    });
}

// The battle goes on at the stored speed, whatever the VIP button says.
void PauseForm::PauseGame(bool isPause)
{
    auto& settings = The<SettingManager>();
    settings.SetGameSoundActive(!isPause);
    auto& clock = The<engine::Clock>();
    if (isPause) return clock.Pause();
    clock.Resume();
    clock.SetSpeed(settings.GetBattleSpeedMultiple());
}

bool PauseForm::CloseOpen()
{
    for (const UIFormId id : {UIFormId::PauseForm, UIFormId::TrialLandPauseForm}) {
        engine::Form* form = The<engine::Forms>().Find(id);
        if (!form) continue;
        PauseGame(false);
        form->Close();
        return true;
    }
    return false;
}

}
