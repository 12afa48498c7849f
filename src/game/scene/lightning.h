#pragma once
#include "engine/draw/renderer.h"
#include "game/core/engine_names.h"

namespace game {

// On a light: now and then it blazes up, and settles within a second.
class Lightning : public engine::Component {
public:
    void isLightning(); // flashes at once
    void SetIsOpenThunder(bool isOpen) { m_IsOpenThunder = isOpen; }
    bool IsOpenLight() const { return m_IsOpenThunder; }

    void Fields(Archive& a) override;
    void OnStart() override;
    void OnLate(float elapsed) override;

private:
    static constexpr float Seconds = 1;         // duration of a flash
    float m_LightningIntensity = 4, m_Rest = 0; // of the light: at the beginning of a flash, before and after it
    int m_NextTimeMin = 5, m_NextTimeMax = 12;  // whole seconds from flash to flash
    float m_TimeCount = 0, m_Time = Seconds;    // until the next one; since the last
    bool m_IsOpenThunder = false;
};

}
