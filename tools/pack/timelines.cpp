/*
 * Reads a cut scene in two ways to find errors, and copies its text only if both succeed. Problems
 * and exceptions become errors of the job, so a broken file produces no asset.
 */
#include "engine/base/fields.h"
#include "engine/base/json.h"
#include "engine/motion/timeline.h"
#include "pack/job.h"

namespace pack {

// Cut scenes go as they are written, once they can be read.
void PackTimeline(Job& job)
{
    const std::string text = job.Read(job.Source());
    std::vector<engine::Problem> problems;
    engine::TimelineData film;
    try {
        ReadJson(text, film, engine::Names::Known, &problems);
        for (const engine::Problem& problem : problems) job.Error(job.Source(), problem.Line, problem.Text);
        if (!problems.empty()) return;
        // The result is dropped; only an exception matters here.
        engine::TimelineData::Read(job.Source(), text);
        // "timelines/intro.json" becomes "Timelines/intro.timeline": the name starts after the
        // first slash and ends before the last dot.
        const size_t name = job.Source().find('/') + 1;
        job.Write("Timelines/" + job.Source().substr(name, job.Source().rfind('.') - name) + ".timeline", text);
    } catch (const engine::JsonError& error) {
        job.Error(job.Source(), error.Line, error.what());
    } catch (const std::exception& error) {
        job.Error(job.Source(), 0, error.what());
    }
}

}
