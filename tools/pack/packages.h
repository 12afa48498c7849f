/*
 * Hands the texts of packages to the user interface code through the job, which thereby records
 * each request, so that a changed or added package runs it again.
 */
#pragma once
#include "engine/gui/package.h"
#include "pack/job.h"

namespace pack {

// Reads the packages of the user interface from content/ui/.
class PackageFiles : public engine::gui::PackageSource {
public:
    explicit PackageFiles(Job& job) : m_Job(job) {}
    std::optional<std::string> Read(const std::string& package) override
    {
        const std::string file = "ui/" + package + ".xml";
        return m_Job.Has(file) ? std::optional(m_Job.Read(file)) : std::nullopt;
    }

protected:
    Job& m_Job;
};

}
