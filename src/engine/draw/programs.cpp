/*
 * Puts shader programs together from named texts and keeps them for reuse. One table of global
 * values fixes the rows of a uniform block: GlobalText turns it into macros for the shaders, and
 * RowsOf gives the same rows to C++ code. Programs builds a variant when it is first asked for, or
 * ahead of time through PrepareNext, and connects its blocks to fixed binding points.
 */
#include "engine/draw/shaders_inner.h"

#include "engine/base/log.h"
#include "engine/draw/shader_texts.h"

namespace engine {

namespace {

// The global values that shaders can read, in the order of the uniform block. Switches such as NEON_ON are 0 or 1.
struct Global {
    const char* Name;
    int Count = 1;
    char Kind = 'f'; // type of the value: f: number, v: vector or colour
};
// The order decides the rows. GlobalText and RowsOf both count through this table, so a value can
// be inserted or moved here alone.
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
    {"SIMPLEMODE_ON"},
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
// The table needs 59 rows: 39 single values and two lists of 10. A table that outgrows the block
// stops the build.
static_assert(CountRows() <= Shaders::BlockRowCount);

std::string GlobalText()
{
    std::string text = "layout(std140) uniform Global { vec4 G[" + std::to_string(Shaders::BlockRowCount) + "]; };\n";
    int row = 0;
    for (const Global& global : Globals) {
        const std::string at = std::to_string(row);
        text += std::string("#define ") + global.Name;
        // A number takes a whole row and is read from its first part: _Gray becomes G[0].x, while
        // the vector _HeightFogColor becomes G[25]. A list becomes a macro with an argument, so
        // shaders write _LitPosList(2) for G[39 + (2)].
        text +=
            global.Count > 1 ? "(i) G[" + at + " + (i)]\n" : " G[" + at + "]" + (global.Kind == 'f' ? ".x\n" : "\n");
        row += global.Count;
    }
    return text;
}

std::string Shared() { return GlobalText() + ShaderText("camera"); } // returns the text with which all shaders begin

const std::string PictureFolder = "pictures/";

}

const std::string& ShaderText(const std::string& name)
{
    const auto text = ShaderTexts.find(name);
    if (text == ShaderTexts.end()) Fail("there is no shader text {0}", name);
    return text->second;
}

// The rows are counted once, on the first call. An unknown name gives a default GlobalRows instead
// of an error.
GlobalRows RowsOf(Name global)
{
    static const std::unordered_map<Name, GlobalRows> rows = [] {
        std::unordered_map<Name, GlobalRows> made;
        int row = 0;
        for (const Global& one : Globals) {
            made[one.Name] = {row, one.Count};
            row += one.Count;
        }
        return made;
    }();
    const auto found = rows.find(global);
    return found == rows.end() ? GlobalRows() : found->second;
}

Program& Programs::Get(Pass pass, Skinning skinning)
{
    // A new key gives an empty pointer, which the code below fills. A program that failed to
    // compile is kept as well and is not compiled again.
    auto& program = m_Made[{pass, skinning}];
    if (program) return *program;
    // Indexed by the value of Pass, so the order must match it; the same holds for boneNames and
    // Skinning.
    static constexpr const char* passNames[] = {"LIT",   "OUTLINE", "SHADOW_CASTER", "FLAT",
                                                "GHOST", "CLOUDS",  "IMAGE_EFFECT"};
    static constexpr const char* boneNames[] = {"STILL", "SKINNED", "BAKED"};
    const std::string passName = passNames[int(pass)], boneName = boneNames[int(skinning)];
    // The two definitions come first, so that all texts after them can test for the pass and the
    // kind of skinning.
    const std::string shared = "#define " + passName + "\n#define " + boneName + "\n" + Shared();
    std::string corners = shared, fragments = shared + ShaderText("mist");
    if (pass == Pass::Flat) {
        corners += ShaderText("flat_vertex");
        fragments += ShaderText("flat");
    } else {
        corners += ShaderText("mesh_vertex");
        if (pass != Pass::ShadowCaster) fragments += ShaderText("light");
        // Passes without a text of their own, such as Outline and ShadowCaster, use the plain one.
        fragments += ShaderText(pass == Pass::Lit      ? "lit"
                                : pass == Pass::Ghost  ? "ghost"
                                : pass == Pass::Clouds ? "clouds"
                                                       : "plain");
    }
    program = std::make_unique<Program>(passName + " " + boneName, corners, fragments);
    program->BindBlock("Camera", CameraBlock);
    program->BindBlock("Global", GlobalBlock);
    program->BindBlock("Skin", SkinBlock);
    return *program;
}

Program& Programs::GetImageEffect(const std::string& effect)
{
    auto& program = m_Pictures[effect];
    if (program) return *program;
    program = std::make_unique<Program>(effect, Shared() + ShaderText("picture_vertex"),
                                        Shared() + ShaderText("picture") + ShaderText(PictureFolder + effect));
    program->BindBlock("Camera", CameraBlock);
    program->BindBlock("Global", GlobalBlock);
    return *program;
}

// Builds at most one missing program per call and returns true if it did, so a caller can spread
// the work over several frames. Variants outside the list, such as Outline without bones, are left
// to Get. Programs that failed also count as made, so repeated calls reach false in the end.
bool Programs::PrepareNext()
{
    static constexpr std::pair<Pass, Skinning> needed[] = {{Pass::Lit, Skinning::None},
                                                           {Pass::Lit, Skinning::Skinned},
                                                           {Pass::Lit, Skinning::Baked},
                                                           {Pass::ShadowCaster, Skinning::None},
                                                           {Pass::ShadowCaster, Skinning::Skinned},
                                                           {Pass::ShadowCaster, Skinning::Baked},
                                                           {Pass::Outline, Skinning::Skinned},
                                                           {Pass::Ghost, Skinning::None},
                                                           {Pass::Clouds, Skinning::None},
                                                           {Pass::Flat, Skinning::None}};
    for (const auto& [pass, bones] : needed) {
        if (!m_Made.contains({pass, bones})) {
            Get(pass, bones);
            return true;
        }
    }
    for (const auto& [name, text] : ShaderTexts) {
        if (!name.starts_with(PictureFolder)) continue;
        const std::string effect = name.substr(PictureFolder.size());
        if (!m_Pictures.contains(effect)) {
            GetImageEffect(effect);
            return true;
        }
    }
    return false;
}

}
