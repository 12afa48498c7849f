#pragma once
#include "engine/base/pool.h"

#include <array>

namespace game {

enum class FlyTextTypeEnum { ADD, REDUCE, REDUCE_CRIT, INVINCIBLE };

struct FlyTextData {
    FlyTextTypeEnum Type = FlyTextTypeEnum::REDUCE;
    const char* Color = "#FFFFFF";
    int Number = 0; // the number that is shown; 0: "Miss"
};

// Queues the numbers of one fighter and shows them at a steady rate, so that many hits remain readable.
class FlyTextController {
public:
    static constexpr size_t MAX_FLY_TEXT_NUM = 6; // maximum of waiting numbers per type; more are discarded
    static constexpr float FLY_INTERVAL = 0.1f;   // seconds between two numbers of the same type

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
    std::array<engine::PooledVector<FlyTextData>, 4> m_FlyTextDataDict; // index: FlyTextTypeEnum
    float m_FlyTimer = 0;
};

inline void FlyTextController::AddFlyText(const FlyTextData& text)
{
    auto& queue = m_FlyTextDataDict[size_t(text.Type)];
    if (queue.size() < MAX_FLY_TEXT_NUM) queue.push_back(text);
}

}
