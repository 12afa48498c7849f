/*
 * Enters component classes and behaviour-tree tasks in the engine's registries. Components with a
 * header are listed here directly. Classes that live inside a single source file cannot be named
 * here, so a function defined beside them adds them, and this code only calls that function with
 * the same registry.
 */
#include "game/unused/register.h"

#include "engine/base/registry.h"
#include "game/unused/camera_fades.h"
#include "game/unused/camera_scripts.h"
#include "game/unused/cutscene_props.h"
#include "game/unused/damage_test.h"
#include "game/unused/decals.h"
#include "game/unused/light_scripts.h"
#include "game/unused/lobby_lights.h"
#include "game/unused/lock_control.h"
#include "game/unused/log_on_form.h"
#include "game/unused/particle_controls.h"
#include "game/unused/path_line.h"
#include "game/unused/screen_effects.h"
#include "game/unused/small_scripts.h"
#include "game/unused/triggers.h"

namespace game {

void RegisterUnusedComponents(engine::Registry<engine::Component>& components)
{
    // Including a header registers nothing: a new component needs its name in this list as well.
    components.Add<
        AllTeamTrigger, AutoSize, BeHitTrigger, CameraRadiaBlur, CameraTransition, ChapterCarAni, CityPrefabLightSet,
        ClipCameraCullMask, ClipControl, ClipFogSwitch, ClipNavPlay, ClipZombieAnim, CMPprSet, CommandBufferTest,
        CustomBloom, CustomLightMap, CustomLineControl, CustomLineInfo, DamageTest, DecalCameraSetting, DecalRTSet,
        DrawPathLine, FacilitySet, FollowCamera, FollowCameraPoint, FXTimeLineDisplay, HitFly, LightingUVControl,
        LockControl, LogOnForm, LookatPointAnim, LotterySceneSetting, MainLightDir, MainUIGlobalSet, MainUIMultiLits,
        MainUISkyboxSetting, MaterialTopInitial, NumberJump, ParticleRotateDamp, PathLine, PrefabCombineMesh,
        ProjectorShadow, RandomInstanceAnim, RenderVis, RingBuffParticle, RoomArtsSetting, SceneStyleFXTag,
        SetClipBinding, ShaderBrightness, SwitchToggleImage, TimeControl, TimeLineActiveControl, VolumeLightDir>();
    RegisterUnusedExecuters(components);
}

void RegisterUnusedTasks(engine::Tasks& tasks)
{
    // The task classes sit in unnamed namespaces of their own source files, so only these
    // functions can reach them.
    RegisterUnusedEnemyTasks(tasks);
    RegisterUnusedRoleTasks(tasks);
    RegisterTagFinders(tasks);
    RegisterSkillParameters(tasks);
}

}
