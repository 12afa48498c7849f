#pragma once
#include <map>
#include <string>

namespace engine {

// The files of shaders/ in GLSL ES 3.00, by their names there: "lit", "pictures/Blur". The build puts them into the
// program; programs.cpp joins them and defines the pass (LIT, OUTLINE …) and the bones (STILL, SKINNED, BAKED).
extern const std::map<std::string, std::string> ShaderTexts;
const std::string& ShaderText(const std::string& name); // an error when there is none

}
