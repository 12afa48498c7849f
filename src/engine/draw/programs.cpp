#include "engine/draw/shaders_inner.h"

#include "engine/base/log.h"
#include "engine/draw/shader_texts.h"

namespace engine {

namespace {

// The values that shaders read, in the order of the uniform block. Keywords are numbers like the rest.
struct Global {
    const char* Name;
    int Count = 1;
    char Kind = 'f'; // f number, v vector or colour
};
constexpr Global Globals[] = {
    {"_Gray"},
    {"_ActorGray"},
    {"_SpeedToggle"},
    {"_Monsterbrightness"},
    {"_EffectBrightness"},
    {"STYLEFOG_ON"},
    {"NEON_ON"},
    {"NightON"},
    {"SURFACENORMAL_ON"},
    {"TOP_ON"},
    {"FLASHON"},
    {"TRACK_ON"},
    {"DECAL_ON"},
    {"BEND_ON"},
    {"_HeightFogLum"},
    {"_FogRange"},
    {"_HFogRange"},
    {"_WindPow"},
    {"_TopRange"},
    {"_FlashTime"},
    {"_neonTimeA"},
    {"_neonTimeB"},
    {"_LitCount"},
    {"_CamScale"},
    {"_HeightFogColor", 1, 'v'},
    {"_HeightFogTextureTrans", 1, 'v'},
    {"_windDir", 1, 'v'},
    {"_TColor", 1, 'v'},
    {"_Playerpos", 1, 'v'},
    {"_PlayerScreenPos", 1, 'v'},
    {"_Bend", 1, 'v'},
    {"_SimpleModelBaseCol", 1, 'v'},
    {"_SimpleModeAddCol", 1, 'v'},
    {"_SimpleModeMaskCol", 1, 'v'},
    {"_SimpleMainCol", 1, 'v'},
    {"_ShotLitPos", 1, 'v'},
    {"_LitCol", 1, 'v'},
    {"_CamPos", 1, 'v'},
    {"_LitPosList", 10, 'v'},
    {"_LitColList", 10, 'v'},
};

constexpr int CountRows()
{
    int rows = 0;
    for (const Global& global : Globals) rows += global.Count;
    return rows;
}
static_assert(CountRows() <= Shaders::Rows);

std::string GlobalText()
{
    std::string text = "layout(std140) uniform Global { vec4 G[" + std::to_string(Shaders::Rows) + "]; };\n";
    int row = 0;
    for (const Global& global : Globals) {
        const std::string at = std::to_string(row);
        text += std::string("#define ") + global.Name;
        text +=
            global.Count > 1 ? "(i) G[" + at + " + (i)]\n" : " G[" + at + "]" + (global.Kind == 'f' ? ".x\n" : "\n");
        row += global.Count;
    }
    return text;
}

}

int GlobalRow(Name global)
{
    static const std::unordered_map<Name, int> rows = [] {
        std::unordered_map<Name, int> made;
        int row = 0;
        for (const Global& one : Globals) made[one.Name] = row, row += one.Count;
        return made;
    }();
    const auto found = rows.find(global);
    return found == rows.end() ? -1 : found->second;
}

Program& Programs::Get(Pass pass, Bones bones)
{
    auto& program = m_Made[{pass, bones}];
    if (program) return *program;
    const std::string shared = GlobalText() + CameraText;
    static constexpr const char* passNames[] = {"LIT", "OUTLINE", "SILHOUETTE", "FLAT", "GHOST", "PICTURE"};
    static constexpr const char* boneNames[] = {"STILL", "SKINNED", "BAKED"};
    const std::string name = std::string(passNames[int(pass)]) + " " + boneNames[int(bones)];
    const std::string defines =
        std::string("#define ") + passNames[int(pass)] + "\n#define " + boneNames[int(bones)] + "\n";
    std::string corners = defines + shared, fragments = defines + shared;
    if (pass == Pass::Flat) {
        corners += FlatCornerText;
        fragments += FlatText;
    } else {
        std::string text = CornerText;
        if (pass == Pass::Outline) { // the widening stands before main and is called at its end
            text.insert(text.find("void main()"), OutlineText);
            text.insert(text.rfind('}'), "    Widen();\n");
        }
        corners += text;
        if (pass != Pass::Silhouette) fragments += LightText;
        fragments += pass == Pass::Lit ? LitText : pass == Pass::Ghost ? GhostText : PlainText;
    }
    program = std::make_unique<Program>(name, corners, fragments);
    program->BindBlock("Camera", CameraBlock);
    program->BindBlock("Global", GlobalBlock);
    program->BindBlock("Skin", SkinBlock);
    return *program;
}

Program& Programs::Picture(const char* effect)
{
    auto& program = m_Pictures[effect];
    if (program) return *program;
    const auto text = PictureTexts.find(effect);
    if (text == PictureTexts.end()) Fail("there is no image effect {0}", effect);
    const std::string shared = GlobalText() + CameraText;
    program = std::make_unique<Program>(effect, shared + PictureCornerText,
                                        shared + "in vec2 Uv;\nout vec4 Fragment;\nuniform sampler2D _MainTex;\n" +
                                            text->second);
    program->BindBlock("Camera", CameraBlock);
    program->BindBlock("Global", GlobalBlock);
    return *program;
}

void Programs::Warm()
{
    for (const Bones bones : {Bones::None, Bones::Skinned, Bones::Baked}) {
        Get(Pass::Lit, bones);
        Get(Pass::Silhouette, bones);
    }
    Get(Pass::Outline, Bones::Skinned);
    Get(Pass::Ghost, Bones::None);
    Get(Pass::Flat, Bones::None);
    for (const auto& [name, text] : PictureTexts) Picture(name.c_str());
}

}
