#pragma once
#include "engine/motion/particles.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"
#include "game/save/reward_data.h"

namespace game {

struct OpenAdsBox {                 // the player has earned it
    CommonGetRewardFormData Reward; // granted already, to be shown when the box is open
};
struct AdsBoxCameraLensZoom {
    bool IsIn; // to the box; else back, and the box is gone
};

// The supply box in the lobby's scene. It stands where the chapter's map has a place for it, and shakes now and then.
class AdsBox : public engine::Component {
public:
    bool IsWaiting() const { return m_Box && m_Box->IsOn() && !m_IsOpen; } // to be touched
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

    engine::Tied<> m_Box, m_Standby;
    engine::Tied<engine::ParticleSystem> m_Opening;
    Vec3 m_Original; // where the lobby's camera stood
    Quat m_OriginalTurn;
    bool m_IsOpen = false;      // the camera looks at it, or is on its way there
    bool m_IsStartOpen = false; // until its reward has been seen
};

}
