#pragma once
#include "engine/motion/animator.h"
#include "engine/motion/particles.h"
#include "engine/motion/timeline.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"

#include <functional>

// The box that appears when the player recruits. A form shows it as a 3D object.
namespace game {

enum class QualityEnum { N, R, SR, SSR, SP, SSS };

// Plays the cutscene of the box. The cutscene pauses until the player touches the box, and then shows how the box
// opens. Another touch skips the rest.
class ClipPlayManager : public engine::Component {
public:
    // Ignores touches in the first two seconds. `complete` is called once, when the cutscene ends or is skipped.
    void Open(std::function<void()> complete);
    void Touch(); // the first touch opens the box, the next one skips the rest of the cutscene
    void PlayComplete();
    bool IsOpen() const { return m_IsOpen; }

    void Fields(Archive& a) override;
    void OnEnable() override;
    void OnFrame(float realElapsed) override;

private:
    engine::Timeline* m_Timeline = nullptr;
    engine::PathRef<engine::Animator> m_Anim;
    engine::PathRef<engine::SceneObject> m_Glow;
    engine::PathRef<engine::ParticleSystem> m_DoorDamage;
    bool m_IsOpen = false, m_IsCanOnClick = false;
    std::function<void()> m_Complete;
};

// Gives the light in the box a colour that shows the quality of the best reward.
class ClipRecruitQuality : public engine::Component {
public:
    struct QualityInfo {
        Color mainCol;
        std::vector<Color> psCol; // colours of a spark during its lifetime, in order
        void Fields(Archive& a) { a("mainCol", mainCol)("psCol", psCol); }
    };
    void SetQuality(QualityEnum quality); // unknown quality: the light does not change

    void Fields(Archive& a) override;
    // The operation "Chime" plays the sound for the quality that SetQuality has set.
    bool OnCall(engine::Name operation, const engine::CallValues&) override;

private:
    std::vector<QualityInfo> m_QualityColor;         // one entry per quality
    engine::PathRef<engine::SceneObject> m_LightObj; // SetQuality colours all renderers below this object
    engine::PathRef<engine::ParticleSystem> m_Ps;
    QualityEnum m_Quality = QualityEnum::N;
};

}
