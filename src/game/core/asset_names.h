#pragma once
#include <string>

// Builds the full names of assets. No other file does, so the folders of the game's content are defined here. Each
// name is stored permanently, because battles request the same ones many times per second.
namespace game::AssetUtility {

const std::string& GetDataTableAsset(const std::string& table, bool fromBytes = true);
const std::string& GetLocalizationAsset(const std::string& name);
const std::string& GetConfigAsset(const std::string& name, bool fromBytes = false);
const std::string& GetDataTableListAsset();
const std::string& GetFGUIPackageListAsset();
const std::string& GetAnimBakedDataListAsset();
const std::string& GetSceneConfigAsset(int id, const std::string& folder); // `folder` depends on the battle mode

const std::string& GetSceneAsset(const std::string& scene);
const std::string& GetScenePrefabEntityAsset(const std::string& name); // prefabs of objects that a scene loads itself
const std::string& GetChapterMapAsset(const std::string& map);

const std::string& GetEntityAsset(const std::string& name);
const std::string& GetEnemyAsset(const std::string& name);
const std::string& GetEffectAsset(const std::string& name);
const std::string& GetResidueAsset(const std::string& name);
const std::string& GetAnimGpuBakedData(const std::string& model);

const std::string& GetMusicAsset(const std::string& name);
const std::string& GetSoundAsset(const std::string& name);
const std::string& GetUISoundAsset(const std::string& name);

const std::string& GetUIFormAsset(const std::string& form);
const std::string& GetFguiDescData(const std::string& package);
const std::string& GetFguiAssetPrefix(const std::string& package); // common start of the package's picture names
const std::string& GetFontAsset(const std::string& font);
const std::string& GetArtsMaterialAsset(const std::string& material);

}
