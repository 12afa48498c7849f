#pragma once
#include "engine/gui/widget.h"

namespace game {

// Shows a small burst at each touch. The package contains several bursts, which are used in turn.
class ScreenClickEffectComponent {
public:
    void CreatePool();
    void EnableClickEffect(bool enable) { m_Enable = enable; }
    void PlayEffect(engine::Vec2 position); // position in pixels, y up

private:
    engine::Ref<engine::Widget> m_Pool;
    int m_Next = 0;
    bool m_Enable = false;
    engine::Scope m_Scope;
};

}
