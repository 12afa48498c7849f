#pragma once
#include "engine/draw/context.h"

namespace engine {
class App;
}

namespace game {

// Joins several pictures in one file: side by side, in two rows if there are more than six.
class Sheet {
public:
    void AddPicture(engine::App& app); // adds the current picture
    void Save(const std::string& file) const;

private:
    std::vector<engine::Picture> m_Pictures; // pictures of the same size
};

}
