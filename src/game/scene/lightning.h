#pragma once
#include "engine/draw/renderer.h"
#include "game/core/engine_names.h"

namespace game {

// Makes a light flash at random intervals. After a flash it returns to its normal intensity within a second.
class Lightning : public engine::Component {
public:
    void isLightning(); // starts a flash now
    void SetIsOpenThunder(bool isOpen) { m_IsOpenThunder = isOpen; }
    bool IsOpenLight() const { return m_IsOpenThunder; }

    void Fields(Archive& a) override;
    void OnStart() override;
    void OnLateStep(float elapsed) override;

private:
    static constexpr float Seconds = 1; // duration of a flash
    // Intensity of the light at the start of a flash, and without a flash.
    float m_LightningIntensity = 4, m_NormalIntensity = 0;
    int m_NextTimeMin = 5, m_NextTimeMax = 12; // whole seconds between two flashes
    float m_TimeCount = 0, m_Time = Seconds;   // m_TimeCount: seconds to next flash; m_Time: seconds since last flash
    bool m_IsOpenThunder = false;
};

}
