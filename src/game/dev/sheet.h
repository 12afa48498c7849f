#pragma once
#include "engine/draw/context.h"

namespace engine {
class App;
}

namespace game {

// Pictures of one run in one file: side by side, more than six in two rows.
class Sheet {
public:
    void Take(engine::App& app); // what it shows now
    void Save(const std::string& file) const;

private:
    std::vector<engine::Picture> m_Pictures; // of one size
};

}
