#pragma once
#include "engine/base/scope.h"

// What lies between battles is made of features: a manager each, reached by The<…Manager>(). features.cpp lists them.
namespace game {

class Feature {
public:
    Feature() = default;
    Feature(const Feature&) = delete;
    virtual ~Feature() = default;

    virtual void Init() {} // once, in the order of features.cpp: ask only those before, or what tables alone tell
    virtual void Tick() {} // once a second of real time, in a pause too

protected:
    engine::Scope m_Scope; // the run
};

}
