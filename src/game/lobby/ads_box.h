#pragma once
#include "engine/motion/particles.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"
#include "game/save/reward_data.h"

namespace game {

struct OpenAdsBox {                 // fired when the player has earned the box
    CommonGetRewardFormData Reward; // already granted; shown when the box is open
};
struct AdsBoxCameraLensZoom {
    bool IsIn; // true: the camera moves to the box; false: it moves back, and the box disappears
};

// The supply box in the lobby's scene, at the position that the chapter's map defines. It shakes from time to time.
class AdsBox : public engine::Component {
public:
    // true: the player can open the box
    bool IsWaiting() const { return m_Box && m_Box->IsSelfActive() && !m_IsOpen; }
    Vec3 Middle() const;

    void Fields(Archive& a) override { a("box", m_Box)("standby", m_Standby)("opening", m_Opening); }
    void OnStart() override;

private:
    void BoxRefresh();
    void Hide();
    void PlayShake();
    void BoxOpen(CommonGetRewardFormData reward);
    void Show(CommonGetRewardFormData reward);
    void CameraLensZoom(bool isIn);

    engine::PathRef<> m_Box, m_Standby;
    engine::PathRef<engine::ParticleSystem> m_Opening;
    Vec3 m_Original; // position of the lobby's camera before the zoom
    Quat m_OriginalRotation;
    bool m_IsOpen = false;      // the camera is at the box or moving to it
    bool m_HasNextBox = false;  // a new day has brought another box while this one was open
    bool m_IsStartOpen = false; // true from the opening until the player has seen the reward
};

}
