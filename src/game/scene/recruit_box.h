#pragma once
#include "engine/motion/animator.h"
#include "engine/motion/particles.h"
#include "engine/motion/timeline.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"

#include <functional>

// The box that a draw brings, as an object for a form's stage: somebody in there wants out.
namespace game {

enum class QualityEnum { N, R, SR, SSR, SP, SSS };

// Plays the box's film. It waits for a touch, opens, and is over; one more touch is for those in a hurry.
class ClipPlayManager : public engine::Component {
public:
    void Open(std::function<void()> complete); // called once, when all is over. The first two seconds take no touch
    void Touch(); // opens it, then ends the film; the pointer does the same wherever it is
    void PlayComplete();
    bool IsOpen() const { return m_IsOpen; }

    void Fields(Archive& a) override;
    void OnEnable() override;
    void OnFrame(float realElapsed) override;

private:
    engine::Timeline* m_Timeline = nullptr;
    engine::Tied<engine::Animator> m_Anim;
    engine::Tied<engine::SceneObject> m_Glow;
    engine::Tied<engine::ParticleSystem> m_DoorDamage;
    bool m_IsOpen = false, m_IsCanOnClick = false;
    std::function<void()> m_Complete;
};

// The light in the box tells what the best thing in it is worth.
class ClipRecruitQuality : public engine::Component {
public:
    struct QualityInfo {
        Color mainCol;
        std::vector<Color> psCol; // of a spark, over its life
        void Fields(Archive& a) { a("mainCol", mainCol)("psCol", psCol); }
    };
    void SetQuality(QualityEnum quality); // beyond the last: the light stays as it was

    void Fields(Archive& a) override;
    bool OnCall(engine::Name operation, const engine::CallValues&) override; // "Chime": one hears it, too

private:
    std::vector<QualityInfo> m_QualityColor;      // one for each
    engine::Tied<engine::SceneObject> m_LightObj; // with whatever shines below it
    engine::Tied<engine::ParticleSystem> m_Ps;
    QualityEnum m_Quality = QualityEnum::N;
};

}
