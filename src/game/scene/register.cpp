#include "game/scene/register.h"

#include "engine/base/registry.h"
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
#include "game/scene/screen_effects.h"
#include "game/scene/scroll_edge_control.h"
#include "game/scene/style_scenes_setting.h"
#include "game/scene/test_scripts.h"
#include "game/scene/track_camera_setting.h"
#include "game/scene/vcam.h"
#include "game/unused/camera_fades.h"
#include "game/unused/lobby_lights.h"
#include "game/unused/small_scripts.h"

namespace game {

void RegisterScene(engine::Registry<engine::Component>& components)
{
    components.Add<
        AllTeamTrigger, ArtsTimelineBossSkinController, AutoSize, BeHitTrigger, CameraRadiaBlur, CameraShakeTrigger,
        CameraTransition, CGControl, CityPrefabLightSet, ClipCameraCullMask, ClipCollision, ClipControl,
        ClipFogSwitch, ClipNavPlay, ClipPlay, ClipPlay_BossChangeState, ClipPlayManager, ClipRecruitQuality,
        ClipZombieAnim, CMMixDirectionF, CMMixDirectionL, CMMixDirectionR, CMMixingSwitch, CMPprSet,
        CommandBufferTest, CustomBloom, CustomLightMap, CustomLineControl, CustomLineInfo, CustomVcam,
        DecalCameraSetting, DecalRTSet, EnemyTest, FacilitySet, FireflyControl, FlashLampColControl, FollowCamera,
        FollowCameraPoint, FXTimeLineDisplay, HitFly, HotDisturbanceEffect, LightingUVControl, Lightning, LookatPoint,
        LookatPointAnim, LookCamera, LotterySceneSetting, MainLightDir, MainUIGlobalSet, MainUIMultiLits,
        MainUISceneSetting, MainUISkyboxSetting, MaterialTopInitial, MultiLitsContainer, MultiLitsSet, MultiLitsTag,
        NavSceneSetting, NeonLightColControl, NumberJump, OcclusionTransparent, ParticleFlowMap, ParticleRotateDamp,
        PlayerControlTest, PreDealShaderWarmUp, PrefabCombineMesh, ProjectorShadow, RandomInstanceAnim, RangeTrigger,
        RenderVis, RingBuffParticle, RoomArtsSetting, SceneFXLitControl, ScenePrefabLoadController, ScenesFXControl,
        SceneStyleFXTag, ScrollEdgeControl, SetClipBinding, ShaderBrightness, StyleScenesSetting, SwitchToggleImage,
        TimeControl, TimeLineActiveControl, TimeLineClipPlay, TrackCameraSetting, UnitManager, VolumeLightDir>();
    RegisterExecuters(components);
}

}
