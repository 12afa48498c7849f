/*
 * Adds the scene components to the engine's component registry in one call and leaves the
 * executers to RegisterExecuters, which fills the same registry.
 */
#include "game/scene/register.h"

#include "engine/base/registry.h"
#include "game/core/look_camera.h"
#include "game/scene/camera_moves.h"
#include "game/scene/clip_controls.h"
#include "game/scene/clips.h"
#include "game/scene/executers.h"
#include "game/scene/lightning.h"
#include "game/scene/main_ui_scene.h"
#include "game/scene/multi_lits.h"
#include "game/scene/occlusion_transparent.h"
#include "game/scene/recruit_box.h"
#include "game/scene/scene_fx_controls.h"
#include "game/scene/scene_lights.h"
#include "game/scene/scene_prefab_load_controller.h"
#include "game/scene/scene_triggers.h"
#include "game/scene/scroll_edge_control.h"
#include "game/scene/shader_warm_up.h"
#include "game/scene/style_scenes_setting.h"
#include "game/scene/track_camera_setting.h"
#include "game/scene/vcam.h"

namespace game {

// The header only declares Registry, so callers need no engine headers for it; the full definition
// is needed here to call Add.
void RegisterScene(engine::Registry<engine::Component>& components)
{
    // The list is in alphabetical order, ignoring case. MultiLitsSet stands beside
    // MultiLitsContainer, which derives from it; SceneFXControl is not listed, while
    // ParticleFlowMap, which builds on it, is.
    components.Add<ArtsTimelineBossSkinController, CameraShakeTrigger, CGControl, ClipCollision, ClipPlay,
                   ClipPlay_BossChangeState, ClipPlayManager, ClipRecruitQuality, CMMixDirectionF, CMMixDirectionL,
                   CMMixDirectionR, CMMixingSwitch, CustomVcam, FireflyControl, FlashLampColControl,
                   HotDisturbanceEffect, Lightning, LookatPoint, LookCamera, MainUISceneSetting, MultiLitsContainer,
                   MultiLitsSet, MultiLitsTag, NavSceneSetting, NeonLightColControl, OcclusionTransparent,
                   ParticleFlowMap, PreDealShaderWarmUp, RangeTrigger, SceneFXLitControl, ScenePrefabLoadController,
                   ScenesFXControl, ScrollEdgeControl, StyleScenesSetting, TimeLineClipPlay, TrackCameraSetting>();
    RegisterExecuters(components);
}

}
