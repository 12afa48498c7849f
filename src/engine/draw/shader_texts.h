#pragma once
#include <map>
#include <string>

namespace engine {

// The source texts of all shaders in GLSL ES 3.00. Keys are file names in shaders/ without extension: "lit",
// "pictures/Blur". The build embeds the files in the program. programs.cpp joins them and defines the pass (LIT,
// OUTLINE …) and the type of animation (STILL, SKINNED, BAKED).
extern const std::map<std::string, std::string> ShaderTexts;
const std::string& ShaderText(const std::string& name); // throws if no shader has this name

}
