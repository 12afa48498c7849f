#pragma once
#include "engine/base/scope.h"

// Base of the features outside battles. Each feature has one manager, available as The<…Manager>(). The file
// features.cpp lists them.
namespace game {

class Feature {
public:
    Feature() = default;
    Feature(const Feature&) = delete;
    virtual ~Feature() = default;

    // Called once, in the order of features.cpp. Init may use tables, and features that come earlier in that order.
    virtual void Init() {}
    virtual void Tick() {} // once per second of real time, also during pauses

protected:
    engine::Scope m_Scope; // open until the game ends
};

}
