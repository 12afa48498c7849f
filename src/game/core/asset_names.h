#pragma once
#include <string>

// Full names of assets. Nowhere else is one put together, so the folders of the game's content are settled here.
namespace game::AssetUtility {

std::string GetDataTableAsset(const std::string& table, bool fromBytes = true);
std::string GetLocalizationAsset(const std::string& name);
std::string GetConfigAsset(const std::string& name, bool fromBytes = false);
std::string GetDataTableListAsset();
std::string GetFGUIPackageListAsset();
std::string GetAnimBakedDataListAsset();
std::string GetSceneConfigAsset(int id, const std::string& folder); // of the battle mode

std::string GetSceneAsset(const std::string& scene);
std::string GetScenePrefabEntityAsset(const std::string& name); // what a scene loads for itself
std::string GetChapterMapAsset(const std::string& map);

std::string GetEntityAsset(const std::string& name);
std::string GetEffectAsset(const std::string& name);
std::string GetResidueAsset(const std::string& name);
std::string GetAnimGpuBakedData(const std::string& model);

std::string GetMusicAsset(const std::string& name);
std::string GetSoundAsset(const std::string& name);
std::string GetUISoundAsset(const std::string& name);

std::string GetUIFormAsset(const std::string& form);
std::string GetFguiDescData(const std::string& package);
std::string GetFguiAssetPrefix(const std::string& package); // the names of its pictures follow
std::string GetFontAsset(const std::string& font);
std::string GetArtsMaterialAsset(const std::string& material);

}
