#pragma once
#include "engine/draw/material.h"
#include "engine/draw/program.h"

// The list of shaders, for the files of this folder.
namespace engine {

enum class Pass { Lit, Outline, Silhouette, Flat, Ghost, Clouds, Picture }; // how fragments get their colour
enum class Bones { None, Skinned, Baked };                                  // how corners find their place

struct ShaderInfo {
    Name Is;
    Pass Kind;
    DrawState State;
    int Queue; // 2000 solid, 3000 transparent; the lower is drawn first
    std::vector<std::pair<Name, Value>> Defaults;
};
const ShaderInfo* FindShader(Name name);

// Each program is compiled at its first use.
class Programs {
public:
    Program& Get(Pass pass, Bones bones);
    Program& Picture(const std::string& effect); // over a whole picture: "Blur" of shaders/pictures
    void Warm();

private:
    std::map<std::pair<Pass, Bones>, std::unique_ptr<Program>> m_Made;
    std::map<std::string, std::unique_ptr<Program>> m_Pictures;
};

inline constexpr int CameraBlock = 0, GlobalBlock = 1, SkinBlock = 2; // binding places
struct GlobalRows {
    int First = 0, Count = 0;
};
GlobalRows RowsOf(Name global); // in the block; none of an unknown one

}
