#pragma once
#include "engine/draw/context.h"

namespace engine {
class App;
}

namespace game {

// Pictures of one run, side by side in one file.
class Sheet {
public:
    void Take(engine::App& app); // what it shows now
    void Save(const std::string& file) const;

private:
    engine::Picture m_Pictures;
};

}
