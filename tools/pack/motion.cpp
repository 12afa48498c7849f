/*
 * Checks cutscenes and animation controllers before it copies them to the assets. PackTimeline
 * reads a cutscene twice: as TimelineData for the values and as Json for the line numbers. The two
 * are matched by index, so track i and key i must be the same in both. CheckTrack then tests each
 * track and passes rotations to CheckTurns and sounds to CheckSound. What these checks find is
 * reported, and the file is still written.
 */
#include "engine/motion/controller.h"
#include "engine/motion/timeline.h"
#include "pack/effects.h"
#include "pack/records.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace pack {

using namespace engine;

namespace {

// A key must hold the full asset path: id 12 in sounds/ui.tsv allows
// "Assets/GameMain/Sounds/UISound/12.ogg". A key without "text" is reported with an empty name.
void CheckSound(Job& job, const Json& key)
{
    const Json* sound = key.Find("text");
    bool isFound = false;
    for (const auto& [table, file] : {std::pair{"GameSound", "sounds/game.tsv"}, {"UISound", "sounds/ui.tsv"}}) {
        EachLine(job, file, [&, table = table](const Line& line) {
            for (const ListedId& listedId : ReadIds(line.Cell(1)))
                isFound |= sound && sound->Text == Format("Assets/GameMain/Sounds/{0}/{1}.ogg", table, listedId.Id);
        });
    }
    if (!isFound) job.Error(job.Source(), key.Line, Format("there is no sound {0}", sound ? sound->Text : ""));
}

// Objects turn the shortest way from one key to the next. So with half a turn or more between two keys they would
// turn back, or not at all.
void CheckTurns(Job& job, const TimelineData::Track& track, const Json& keys)
{
    // The map sorts the keys by time, since they can be written in any order. Of two keys with the
    // same time, the later one in the file counts.
    std::map<float, std::pair<Vec3, int>> turns; // degrees and line by time
    for (size_t i = 0; i < track.Keys.size(); ++i) {
        const std::vector<float>& degrees = track.Keys[i].Values;
        turns[track.Keys[i].Time] = {{degrees[0], degrees[1], degrees[2]}, keys.Members[i].second.Line};
    }
    const std::pair<Vec3, int>* last = nullptr;
    for (const auto& [time, turn] : turns) {
        const Vec3 change = last ? turn.first - last->first : Vec3();
        // Each axis is compared on its own. From 0 to 180 is an error, but 0, 90, 180 passes with
        // two changes of 90.
        if (std::max({std::abs(change.X), std::abs(change.Y), std::abs(change.Z)}) >= 180)
            job.Error(job.Source(), turn.second,
                      Format("track {0}: half a turn or more since the key before; add a key for each quarter",
                             track.Name));
        last = &turn;
    }
}

void CheckTrack(Job& job, const TimelineData& cutscene, const TimelineData::Track& track, const Json& written)
{
    // An exception from here skips the other checks of this track; PackTimeline reports it at the
    // track's line and goes on with the next track.
    track.Check();
    const Json* keys = written.Find("keys");
    for (size_t i = 0; i < track.Keys.size(); ++i) {
        // A cutscene whose length is 0 has no end to compare with, so its keys can have any time.
        if (cutscene.Seconds > 0 && track.Keys[i].Time > cutscene.Seconds)
            job.Error(job.Source(), keys->Members[i].second.Line,
                      Format("track {0}: a key at {1} s, but the cutscene ends after {2} s", track.Name,
                             track.Keys[i].Time, cutscene.Seconds));
    }
    if (keys && track.Kind == TimelineData::TrackKind::Rotation) CheckTurns(job, track, *keys);
    if (!keys || track.Kind != TimelineData::TrackKind::Sound) return;
    for (const auto& [none, key] : keys->Members) CheckSound(job, key);
}

}

// Cutscenes and animation controllers are packed unchanged, if they can be read without errors.
void PackTimeline(Job& job)
{
    TimelineData cutscene;
    if (!ReadRecord(job, job.Source(), cutscene)) return;
    const Json json = ParseFile(job, job.Source());
    for (size_t i = 0; i < cutscene.Tracks.size(); ++i) {
        const Json& written = json.Find("tracks")->Members[i].second;
        try {
            CheckTrack(job, cutscene, cutscene.Tracks[i], written);
        } catch (const std::exception& error) {
            job.Error(job.Source(), written.Line, error.what());
        }
    }
    // "timelines/boss/Intro.json" becomes "Timelines/boss/Intro.timeline".
    job.Write("Timelines/" + NameInFolder("timelines/", job.Source()) + ".timeline", job.Read(job.Source()));
}

void PackController(Job& job)
{
    // This file has the folder and ending of a controller but is none.
    if (job.Source() == "models/figures.json") return;
    const std::string text = job.Read(job.Source());
    // The result is not needed: an exception here ends the job before anything is written.
    Controller::Read(job.Source(), text);
    // Stem drops the folder, so controllers in different folders need different file names.
    job.Write("Models/" + Stem(job.Source()) + ".controller", text);
}

}
