/*
 * Registers the forms used in and around a battle with the form system, in a single call.
 */
#include "game/battle/hud/register.h"

#include "engine/app/forms.h"
#include "game/battle/finish/finish_form.h"
#include "game/battle/hud/battle_form.h"
#include "game/battle/hud/battle_mini_gun_form.h"
#include "game/battle/hud/battle_ready_form.h"
#include "game/battle/hud/battle_story_form.h"
#include "game/battle/hud/battle_teaching_form.h"
#include "game/battle/hud/boss_warning_form.h"
#include "game/battle/hud/pause_form.h"
#include "game/battle/hud/plot_form.h"
#include "game/battle/hud/tip_manager.h"

namespace game {

void RegisterBattleForms(engine::Forms& forms)
{
    // Each form is passed as a template argument, so its header is included above. A new battle
    // form needs both an include and an entry here.
    forms.Add<BattleForm, BattleMiniGunForm, BattleReadyForm, BattleStoryForm, BattleTeachingForm, BossShowForm,
              BossWarningForm, FinishForm, InfoTipForm, PauseForm, PlotForm>();
}

}
