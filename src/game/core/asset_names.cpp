/*
 * Turns short names from tables and code into full asset names by putting them into fixed
 * patterns. The public functions pass their pattern to one helper, Format, which stores the
 * finished text as an engine name and returns a reference to it. Callers can therefore keep the
 * reference and need not copy the string. The functions only build text and do not check that the
 * asset exists.
 */
#include "game/core/asset_names.h"

#include "engine/base/name.h"
#include "engine/base/text.h"

namespace game::AssetUtility {

namespace {
// The returned reference points to the text stored for the engine::Name, not to the temporary Name
// object, so it stays valid after the return. Each different result remains in memory, so
// arguments should come from a limited set of names, not from counters or typed text.
template <class... A>
const std::string& Format(std::string_view pattern, const A&... values)
{
    return engine::Name(engine::FormatWithoutCopy(pattern, values...)).Text();
}
}

// A table "Hero" gives Assets/GameMain/Configs/DataTables/Hero.bytes by default, and Hero.txt if
// `fromBytes` is false.
const std::string& GetDataTableAsset(const std::string& table, bool fromBytes)
{
    return Format("Assets/GameMain/Configs/DataTables/{0}.{1}", table, fromBytes ? "bytes" : "txt");
}
// Texts lie in the same folder as the data tables and use the default of `fromBytes`, so this name
// always ends in .bytes.
const std::string& GetLocalizationAsset(const std::string& name) { return GetDataTableAsset(name); }
// Unlike tables, configuration files are text unless the caller asks for bytes: the default in the
// header is false here.
const std::string& GetConfigAsset(const std::string& name, bool fromBytes)
{
    return Format("Assets/GameMain/Configs/{0}.{1}", name, fromBytes ? "bytes" : "txt");
}
const std::string& GetDataTableListAsset() { return Format("Assets/GameMain/Configs/DataTableListConfig.json"); }
const std::string& GetFGUIPackageListAsset() { return Format("Assets/GameMain/Configs/FGUIPackageListConfig.json"); }
const std::string& GetAnimBakedDataListAsset()
{
    return Format("Assets/GameMain/Configs/AnimationBakedDataListConfig.json");
}
// The pattern takes the folder first, although `id` is the first parameter: id 5 and folder "A"
// give SceneConfig/A/SceneConfig_5.asset.
const std::string& GetSceneConfigAsset(int id, const std::string& folder)
{
    return Format("Assets/GameMain/Configs/SceneConfig/{0}/SceneConfig_{1}.asset", folder, id);
}

const std::string& GetSceneAsset(const std::string& scene)
{
    return Format("Assets/GameMain/Scenes/{0}.scene", scene);
}
const std::string& GetScenePrefabEntityAsset(const std::string& name)
{
    return Format("Assets/GameMain/Prefabs/Arts/ScenePrefabs/{0}.object", name);
}
const std::string& GetChapterMapAsset(const std::string& map)
{
    return Format("Assets/GameMain/Prefabs/Arts/3DUI/ChapterMap/{0}.object", map);
}

const std::string& GetEntityAsset(const std::string& name)
{
    return Format("Assets/GameMain/Prefabs/{0}.object", name);
}
const std::string& GetEnemyAsset(const std::string& name)
{
    return Format("Assets/GameMain/Prefabs/Enemy/{0}.object", name);
}
const std::string& GetEffectAsset(const std::string& name)
{
    return Format("Assets/GameMain/Effects/{0}.object", name);
}
const std::string& GetResidueAsset(const std::string& name)
{
    return Format("Assets/GameMain/Prefabs/Skill/Residue/{0}.object", name);
}
const std::string& GetAnimGpuBakedData(const std::string& model)
{
    return Format("Assets/GameMain/Animations/AnimaData/EnemyBakeData/{0}.bytes", model);
}

const std::string& GetMusicAsset(const std::string& name)
{
    return Format("Assets/GameMain/Sounds/Music/{0}.ogg", name);
}
const std::string& GetSoundAsset(const std::string& name)
{
    return Format("Assets/GameMain/Sounds/GameSound/{0}.ogg", name);
}
const std::string& GetUISoundAsset(const std::string& name)
{
    return Format("Assets/GameMain/Sounds/UISound/{0}.ogg", name);
}

const std::string& GetUIFormAsset(const std::string& form)
{
    return Format("Assets/GameMain/UI/UIForms/{0}.object", form);
}
// The package name appears twice, as folder and as start of the file name: "Shop" gives
// FGUI/Shop/Shop_fui.bytes.
const std::string& GetFguiDescData(const std::string& package)
{
    return Format("Assets/GameMain/UI/FGUI/{0}/{0}_fui.bytes", package);
}
// Has no file extension, because the caller appends the rest of the picture's name.
const std::string& GetFguiAssetPrefix(const std::string& package)
{
    return Format("Assets/GameMain/UI/FGUI/{0}/{0}", package);
}
const std::string& GetFontAsset(const std::string& font) { return Format("Assets/GameMain/Fonts/{0}.TTF", font); }
const std::string& GetArtsMaterialAsset(const std::string& material)
{
    return Format("Assets/GameMain/Materials/GUI/{0}.mat", material);
}

}
