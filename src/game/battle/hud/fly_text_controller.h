#pragma once
#include "engine/base/pool.h"

#include <array>

namespace game {

enum class FlyTextTypeEnum { ADD, REDUCE, REDUCE_CRIT, INVINCIBLE };

struct FlyTextData {
    FlyTextTypeEnum Type = FlyTextTypeEnum::REDUCE;
    const char* Color = "#FFFFFF";
    int Number = 0; // as it is written; 0: "Miss"
};

// The numbers of one actor, let go at a steady rate, so that a burst of hits can be read.
class FlyTextController {
public:
    static constexpr size_t MAX_FLY_TEXT_NUM = 6; // waiting, of a kind; more are lost
    static constexpr float FLY_INTERVAL = 0.1f;   // seconds; then one of each kind

    void AddFlyText(const FlyTextData& text);
    template <class F>
    void Update(float elapsed, F show)
    {
        m_FlyTimer += elapsed;
        if (m_FlyTimer < FLY_INTERVAL - 1e-4f) return;
        m_FlyTimer = 0;
        for (auto& queue : m_FlyTextDataDict) {
            if (queue.empty()) continue;
            show(queue.front());
            queue.erase(queue.begin());
        }
    }
    void Clear() { *this = {}; }

private:
    std::array<engine::PooledVector<FlyTextData>, 4> m_FlyTextDataDict; // by kind
    float m_FlyTimer = 0;
};

inline void FlyTextController::AddFlyText(const FlyTextData& text)
{
    auto& queue = m_FlyTextDataDict[size_t(text.Type)];
    if (queue.size() < MAX_FLY_TEXT_NUM) queue.push_back(text);
}

}
