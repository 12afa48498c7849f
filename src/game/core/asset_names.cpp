#include "game/core/asset_names.h"

#include "engine/base/text.h"

namespace game::AssetUtility {

using engine::Format;

std::string GetDataTableAsset(const std::string& table, bool fromBytes)
{
    return Format("Assets/GameMain/Configs/DataTables/{0}.{1}", table, fromBytes ? "bytes" : "txt");
}
std::string GetLocalizationAsset(const std::string& name) { return GetDataTableAsset(name); }
std::string GetConfigAsset(const std::string& name, bool fromBytes)
{
    return Format("Assets/GameMain/Configs/{0}.{1}", name, fromBytes ? "bytes" : "txt");
}
std::string GetDataTableListAsset() { return "Assets/GameMain/Configs/DataTableListConfig.json"; }
std::string GetFGUIPackageListAsset() { return "Assets/GameMain/Configs/FGUIPackageListConfig.json"; }
std::string GetAnimBakedDataListAsset() { return "Assets/GameMain/Configs/AnimationBakedDataListConfig.json"; }
std::string GetSceneConfigAsset(int id, const std::string& folder)
{
    return Format("Assets/GameMain/Configs/SceneConfig/{0}/SceneConfig_{1}.asset", folder, id);
}

std::string GetSceneAsset(const std::string& scene) { return Format("Assets/GameMain/Scenes/{0}.scene", scene); }
std::string GetScenePrefabEntityAsset(const std::string& name)
{
    return Format("Assets/GameMain/Prefabs/Arts/ScenePrefabs/{0}.object", name);
}
std::string GetChapterMapAsset(const std::string& map)
{
    return Format("Assets/GameMain/Prefabs/Arts/3DUI/ChapterMap/{0}.object", map);
}

std::string GetEntityAsset(const std::string& name) { return Format("Assets/GameMain/Prefabs/{0}.object", name); }
std::string GetEffectAsset(const std::string& name) { return Format("Assets/GameMain/Effects/{0}.object", name); }
std::string GetResidueAsset(const std::string& name)
{
    return Format("Assets/GameMain/Prefabs/Skill/Residue/{0}.object", name);
}
std::string GetAnimGpuBakedData(const std::string& model)
{
    return Format("Assets/GameMain/Animations/AnimaData/EnemyBakeData/{0}.bytes", model);
}

std::string GetMusicAsset(const std::string& name) { return Format("Assets/GameMain/Sounds/Music/{0}.ogg", name); }
std::string GetSoundAsset(const std::string& name)
{
    return Format("Assets/GameMain/Sounds/GameSound/{0}.ogg", name);
}
std::string GetUISoundAsset(const std::string& name)
{
    return Format("Assets/GameMain/Sounds/UISound/{0}.ogg", name);
}

std::string GetUIFormAsset(const std::string& form) { return Format("Assets/GameMain/UI/UIForms/{0}.object", form); }
std::string GetFguiDescData(const std::string& package)
{
    return Format("Assets/GameMain/UI/FGUI/{0}/{0}_fui.bytes", package);
}
std::string GetFguiAssetPrefix(const std::string& package)
{
    return Format("Assets/GameMain/UI/FGUI/{0}/{0}", package);
}
std::string GetFontAsset(const std::string& font) { return Format("Assets/GameMain/Fonts/{0}.TTF", font); }
std::string GetArtsMaterialAsset(const std::string& material)
{
    return Format("Assets/GameMain/Materials/GUI/{0}.mat", material);
}

}
