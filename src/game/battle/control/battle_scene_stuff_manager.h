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

    void StageTriggerConfig(); // switches on exactly the stage's triggers
    void SceneModelConfig();   // hides what this stage does without
    void CloseIntersection();  // the way behind the heroes, for the boss
    void SetDefaultGuidePoint();
    void SetStyleScenesSetting();
    void SetBossWarStyleScenesSetting();
    void SetBossWarChangeStateStyleSceneSetting();
    void PlayBossWarChangeStateSceneEffect();

    Vec3 LookAtPlace() const;
    void SetLookAtPoint(Vec3 position); // where the team begins
    Vec3 MainRolePoint() const { return m_MainRolePoint; }
    void LookAhead(float z); // without a leader to follow
    void SetCameraProperty();
    void CameraFollow(engine::SceneObject* followed);                                       // none: it stays
    void CameraFollowMainRole();                                                            // nobody leads: as before
    void ZoomCamera(Scope& scope, float duration, float offsetDis, engine::Ease easeCurve); // real time

private:
    static void SetNodeObsOrCol(const std::string& name, bool isActive);
    void SetStyle(const WeatherInfo& weather); // by its presets if it has them, else by its level
    void SetStyleByLevel(const WeatherInfo& weather);
    void SetStyleByPresets(const WeatherInfo& weather);

    const SaveBaseConfigInfo* m_SceneBaseConfig = nullptr; // of the run
    Ref<LookatPoint> m_LookAtPoint;
    Ref<StyleScenesSetting> m_StyleScenesSetting;
    Ref<engine::VirtualCamera> m_VirtualCamera;
    Vec3 m_MainRolePoint;
};

}
