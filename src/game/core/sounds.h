#pragma once
#include "engine/world/object.h"

#include <string>
#include <vector>

// Sounds by the ids of their tables. The serial number comes at once; an id without a row is silence, serial 0.
namespace game {

int PlayMusic(int musicId); // the one before it stops
void StopMusic();
int PlayUISound(int soundId);
int PlayGameSound(int soundId, engine::Ref<engine::SceneObject> follow = {});
int PlayGameSoundRandom(const std::vector<int>& soundIds, engine::Ref<engine::SceneObject> follow = {});
int PlayZombieSound(int soundId, engine::Ref<engine::SceneObject> follow = {});
int PlayEnvSound(int soundId);
int PlayEnvSound(int soundId, engine::Vec3 position);
void StopSound(int serial); // 0 and ended ones: nothing

// By group: "Music", "Sound", "ZombieSound", "UISound", "EnvSound". Unknown names are muted and silent.
bool IsMuted(const std::string& group);
void Mute(const std::string& group, bool isMuted);
float GetVolume(const std::string& group);
void SetVolume(const std::string& group, float volume);

// All other groups but "Master" sink or rise to `volume`, from where they are.
void StartSolo(const std::string& group, float volume);
void StopSolo(const std::string& group, float volume);

enum class SoloMode { FULL, HALF, ONE_FOURTH }; // how much is left of the others
void PlaySoloEnvSound(int soundId, int soloMilliseconds, SoloMode mode);
void PlaySoloEnvSound(int soundId, engine::Vec3 position, int soloMilliseconds, SoloMode mode);
void StopSoloLater(const std::string& group, float volume, int soloMilliseconds);

}
