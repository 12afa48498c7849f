#include "game/core/sounds.h"

#include "engine/app/tables.h"
#include "engine/base/random.h"
#include "engine/sound/sounds.h"
#include "game/core/asset_names.h"
#include "game/core/engine_names.h"
#include "game/data/rows/system.h"

#include <unordered_map>

namespace game {

namespace {

struct PlayingSounds {
    int Music = 0;
    std::string Solo;                 // group of the current solo (see StartSolo); "": no solo
    Ref<engine::GameTimer> SoloTimer; // ends the current solo
    Scope TimerScope;                 // owns SoloTimer; open until the game ends, not only until a battle ends
};

engine::Sounds& Engine() { return The<engine::Sounds>(); }

template <class Row>
const Row* Find(int id) // null: the id has no row, which is logged once
{
    static const std::string table = engine::TypeName<Row>().substr(2);
    const bool hasTable = The<engine::Tables>().Find(table);
    const Row* row = hasTable ? engine::Rows<Row>().Find(id) : nullptr;
    if (!row) LogOnce(engine::Level::Warning, Row::Missing, id);
    return row;
}

// Returns true if the sound is a warning: only warnings have a volume of 1.
template <class Row>
bool IsWarning(const Row& row)
{
    return row.Volume >= 1;
}

struct GameSound {
    const DRGameSound* Row = nullptr; // null: the id has no row
    engine::Name Asset;
};
struct GameSoundCache { // remembers all played sounds, because hits on a crowd play hundreds of them per step
    std::unordered_map<int, GameSound> ById;
};

const GameSound& FindGameSound(int id)
{
    GameSound& sound = The<GameSoundCache>().ById[id];
    if (sound.Row) return sound;
    sound.Row = Find<DRGameSound>(id);
    if (sound.Row) sound.Asset = AssetUtility::GetSoundAsset(sound.Row->AssetName);
    return sound;
}

int Play(const GameSound& sound, const char* group, engine::SoundOptions options)
{
    const DRGameSound* row = sound.Row;
    if (!row) return 0;
    options.IsWarning = IsWarning(*row);
    options.Volume = row->Volume;
    // Vary the volume, so that repeated shots sound different.
    if (!options.IsWarning) options.Volume *= The<engine::VisualRandom>().Float(0.84f, 1.19f);
    options.Loop = row->Loop;
    options.Priority = row->Priority;
    return Engine().Play(sound.Asset, group, options);
}

int PlayFollowing(int soundId, const char* group, Ref<engine::SceneObject> follow)
{
    const GameSound& sound = FindGameSound(soundId);
    return Play(sound, group, {.FollowedObject = follow, .SpatialBlend = sound.Row ? sound.Row->SpatialBlend : 0});
}

}

int PlayMusic(int musicId)
{
    Engine().Stop(The<PlayingSounds>().Music, 0.5f);
    const auto* row = Find<DRMusic>(musicId);
    if (!row) return 0;
    const engine::SoundOptions options{.Volume = row->Volume, .Loop = true, .Priority = 64};
    return The<PlayingSounds>().Music = Engine().Play(AssetUtility::GetMusicAsset(row->AssetName), "Music", options);
}

// The music fades out for 5 seconds. After a battle, the next music starts when this one has ended.
void StopMusic() { Engine().Stop(The<PlayingSounds>().Music, 5); }

int PlayUISound(int soundId)
{
    const auto* row = Find<DRUISound>(soundId);
    if (!row) return 0;
    return Engine().Play(AssetUtility::GetUISoundAsset(row->AssetName), "UISound",
                         {.Volume = row->Volume, .Loop = row->Loop, .IsWarning = IsWarning(*row)});
}

int PlayGameSound(int soundId, Ref<engine::SceneObject> follow) { return PlayFollowing(soundId, "Sound", follow); }
int PlayZombieSound(int soundId, Ref<engine::SceneObject> follow)
{
    return PlayFollowing(soundId, "ZombieSound", follow);
}

int PlayGameSoundRandom(const std::vector<int>& soundIds, Ref<engine::SceneObject> follow)
{
    if (soundIds.empty()) return 0;
    return PlayGameSound(The<engine::VisualRandom>().OneOf(soundIds), follow);
}

int PlayEnvSound(int soundId) { return Play(FindGameSound(soundId), "EnvSound", {}); }
int PlayEnvSound(int soundId, Vec3 position)
{
    const GameSound& sound = FindGameSound(soundId);
    return Play(sound, "EnvSound",
                {.Position = position, .SpatialBlend = 1, .MaxDistance = sound.Row ? sound.Row->MaxDistance : 0});
}

void StopSound(int serial)
{
    if (serial) Engine().Stop(serial);
}

bool IsMuted(const std::string& group)
{
    const auto* found = Engine().Group(group);
    return !found || found->IsMuted();
}
void Mute(const std::string& group, bool isMuted)
{
    if (auto* found = Engine().Group(group)) found->SetMuted(isMuted);
}
float GetVolume(const std::string& group)
{
    const auto* found = Engine().Group(group);
    return found ? found->Volume() : 0;
}
void SetVolume(const std::string& group, float volume)
{
    if (auto* found = Engine().Group(group)) found->SetVolume(volume);
}

void StartSolo(const std::string& group, float volume)
{
    if (!Engine().Group(group)) return;
    auto& playing = The<PlayingSounds>();
    if (playing.SoloTimer) playing.SoloTimer->Destroy(); // it would end the new solo too early
    playing.Solo = group;
    for (engine::SoundGroup& other : Engine().Groups()) {
        if (other.Name() == group)
            other.SetFaded(1);
        else if (other.Name() != "Master")
            other.FadeTo(volume);
    }
}

void StopSolo(const std::string& group, float othersVolume)
{
    if (!Engine().Group(group)) return;
    The<PlayingSounds>().Solo.clear();
    for (engine::SoundGroup& other : Engine().Groups()) {
        if (other.Name() != group && other.Name() != "Master") other.FadeTo(othersVolume);
    }
}

void StopSoloLater(const std::string& group, float othersVolume, int soloMilliseconds)
{
    const auto stop = [=] {
        if (The<PlayingSounds>().Solo == group) StopSolo(group, othersVolume); // otherwise the solo has already ended
    };
    auto& playing = The<PlayingSounds>();
    playing.SoloTimer = playing.TimerScope.After(float(soloMilliseconds) / 1000, stop, engine::Time::Real);
}

// Does nothing while another sound group plays alone, so that thunder does not end the silence after a battle.
static void SoloEnvSound(float volume, int soloMilliseconds)
{
    const std::string& solo = The<PlayingSounds>().Solo;
    if (!solo.empty() && solo != "EnvSound") return;
    StartSolo("EnvSound", volume);
    StopSoloLater("EnvSound", 1, soloMilliseconds);
}

void PlaySoloEnvSound(int soundId, int soloMilliseconds, SoloMode mode)
{
    PlayEnvSound(soundId);
    SoloEnvSound(mode == SoloMode::FULL ? 0 : mode == SoloMode::HALF ? 0.9f : 0.5f, soloMilliseconds);
}

void PlaySoloEnvSound(int soundId, Vec3 position, int soloMilliseconds, SoloMode mode)
{
    PlayEnvSound(soundId, position);
    SoloEnvSound(mode == SoloMode::FULL ? 0 : mode == SoloMode::HALF ? 0.7f : 0.4f, soloMilliseconds);
}

}
