#pragma once
#include "engine/draw/material.h"
#include "engine/draw/program.h"

// The list of all shaders. Only for files in this folder.
namespace engine {

enum class Pass { Lit, Outline, ShadowCaster, Flat, Ghost, Clouds, ImageEffect }; // selects the fragment shader
// selects the vertex shader; Baked: animation from a texture, for crowds
enum class Skinning { None, Skinned, Baked };

struct ShaderInfo {
    engine::Name Name;
    Pass Kind;
    DrawState State;
    int Queue; // drawing order, lowest first; 2000–2999: solid, 3000 and above: transparent
    std::vector<std::pair<engine::Name, Value>> Defaults;
};
const ShaderInfo* FindShader(Name name);

// Compiles and keeps the shader programs. Each program is compiled on first use.
class Programs {
public:
    Program& Get(Pass pass, Skinning skinning);
    Program& GetImageEffect(const std::string& effect); // image effect from shaders/pictures, for example "Blur"
    bool PrepareNext(); // compiles one of the programs that the game needs later; false: all are compiled

private:
    std::map<std::pair<Pass, Skinning>, std::unique_ptr<Program>> m_Made;
    std::map<std::string, std::unique_ptr<Program>> m_Pictures;
};

inline constexpr int CameraBlock = 0, GlobalBlock = 1, SkinBlock = 2; // binding points of the uniform blocks
struct GlobalRows {
    int First = 0, Count = 0;
};
GlobalRows RowsOf(Name global); // position in the uniform block; Count = 0: unknown name

}
