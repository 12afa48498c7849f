#include "engine/motion/controller.h"
#include "engine/motion/timeline.h"
#include "pack/records.h"

namespace pack {

// Cutscenes and animation controllers are packed unchanged, if they can be read without errors.
void PackTimeline(Job& job)
{
    engine::TimelineData film;
    if (!ReadRecord(job, job.Source(), film)) return;
    const std::string text = job.Read(job.Source());
    engine::TimelineData::Read(job.Source(), text);
    job.Write("Timelines/" + Within("timelines/", job.Source()) + ".timeline", text);
}

void PackController(Job& job)
{
    if (job.Source() == "models/figures.json") return;
    const std::string text = job.Read(job.Source());
    engine::Controller::Read(job.Source(), text);
    job.Write("Models/" + Stem(job.Source()) + ".controller", text);
}

}
