#pragma once
#include "engine/world/object.h"

#include <string>
#include <vector>

// Plays sounds by the ids of their tables. The functions return a serial number for StopSound. 0: the id has no row,
// and nothing is played.
namespace game {

int PlayMusic(int musicId); // stops the previous music first
void StopMusic();
int PlayUISound(int soundId);
int PlayGameSound(int soundId, engine::Ref<engine::SceneObject> follow = {});
int PlayGameSoundRandom(const std::vector<int>& soundIds, engine::Ref<engine::SceneObject> follow = {});
int PlayZombieSound(int soundId, engine::Ref<engine::SceneObject> follow = {});
int PlayEnvSound(int soundId);
int PlayEnvSound(int soundId, engine::Vec3 position);
void StopSound(int serial); // 0 or an ended sound: does nothing

// Groups: "Music", "Sound", "ZombieSound", "UISound", "EnvSound". Unknown groups are muted and have volume 0.
bool IsMuted(const std::string& group);
void Mute(const std::string& group, bool isMuted);
float GetVolume(const std::string& group);
void SetVolume(const std::string& group, float volume);

// Fades all groups except `group` and "Master" from their current volume to `volume`.
void StartSolo(const std::string& group, float volume);
void StopSolo(const std::string& group, float othersVolume);

// Volume of the other groups during a solo. FULL: 0, HALF: 0.9, ONE_FOURTH: 0.5. If the solo sound has a position,
// HALF: 0.7, ONE_FOURTH: 0.4.
enum class SoloMode { FULL, HALF, ONE_FOURTH };
void PlaySoloEnvSound(int soundId, int soloMilliseconds, SoloMode mode);
void PlaySoloEnvSound(int soundId, engine::Vec3 position, int soloMilliseconds, SoloMode mode);
void StopSoloLater(const std::string& group, float othersVolume, int soloMilliseconds);

}
