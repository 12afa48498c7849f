#pragma once
#include "game/core/engine_names.h"

#include <cstdint>

namespace engine {
class SceneObject;
class VirtualCamera;
enum class Ease : uint8_t;
}

namespace game {

class LookatPoint;
class StyleScenesSetting;
struct SaveBaseConfigInfo;
struct WeatherInfo;

// Prepares the scene for a stage and changes it during the fight: triggers, passages, time of day, weather, camera.
class BattleSceneStuffManager {
public:
    void Init(const SaveBaseConfigInfo& sceneBaseConfig);

    void StageTriggerConfig(); // enables the triggers that the stage uses, disables all others
    void SceneModelConfig();   // hides models that the stage does not use
    void CloseIntersection();  // closes the passages behind the heroes before the fight against the boss
    void SetDefaultGuidePoint();
    void SetStyleScenesSetting();
    void SetBossWarStyleScenesSetting();
    void SetBossWarChangeStateStyleSceneSetting();
    void PlayBossWarChangeStateSceneEffect();

    Vec3 LookAtPosition() const;
    void SetLookAtPoint(Vec3 position); // `position`: start position of the team
    Vec3 MainRolePoint() const { return m_MainRolePoint; }
    void SetLookAtZ(float z); // makes the camera look at this z (world position), without following a leader
    void SetCameraProperty();
    void CameraFollow(engine::SceneObject* followed); // null: the camera stays
    void CameraFollowMainRole();                      // no leader: nothing changes
    void ZoomCamera(Scope& scope, float duration, float offsetDis, engine::Ease easeCurve); // real seconds; metres

private:
    static void SetNodeObsOrCol(const std::string& name, bool isActive);
    void SetStyle(const WeatherInfo& weather); // uses the weather presets if set, otherwise the weather level
    void SetStyleByLevel(const WeatherInfo& weather);
    void SetStyleByPresets(const WeatherInfo& weather);

    const SaveBaseConfigInfo* m_SceneBaseConfig = nullptr; // owned by the battle
    Ref<LookatPoint> m_LookAtPoint;
    Ref<StyleScenesSetting> m_StyleScenesSetting;
    Ref<engine::VirtualCamera> m_VirtualCamera;
    Vec3 m_MainRolePoint;
};

}
