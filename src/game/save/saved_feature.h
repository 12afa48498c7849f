#pragma once
#include "game/core/feature.h"
#include "game/save/response_event.h"
#include "game/save/saved_module.h"

#include <string>
#include <vector>

namespace game {

// A feature that saves its data in a module. This base class lets the archive read and restore all modules.
class SavedBase : public Feature {
public:
    const std::string& Module() const { return m_Module; }
    virtual std::string ModuleText() const = 0;
    virtual void ValidateText(const std::string& text) const = 0; // throws if any value is invalid; changes nothing
    virtual void LoadText(const std::string& text) = 0;           // replaces the current data and saves it

protected:
    explicit SavedBase(const char* module) : m_Module(module) {}
    bool SaveModule(bool refreshRedTags) const;
    void SaveModuleSoon() const;

private:
    std::string FileText() const;
    std::string m_Module;
};

// A feature that saves its data in a module of its own; each field of Saved is a key in the file. A method that
// changes m_Saved also saves it, and then fires its event.
template <class Saved>
class SavedFeature : public SavedBase {
public:
    void Init() override
    {
        if (!LoadModule(Module(), m_Saved, [this] { OnLoaded(); })) StartNew();
        Save();
        Subscribe();
    }
    // False: not on the disk yet. SaveNotice informs the player and tries again.
    bool Save(bool refreshRedTags = true) { return SaveModule(refreshRedTags); }
    // For counters that change often: does not wait for the disk.
    void SaveSoon() const { SaveModuleSoon(); }

    std::string ModuleText() const override
    {
        Saved all = m_Saved;
        AddUnknown(all);
        return game::ModuleText(all);
    }
    void ValidateText(const std::string& text) const override
    {
        Saved saved;
        ReadModule(text, saved);
    }
    void LoadText(const std::string& text) override
    {
        if (!RestoreModule(text, m_Saved, [this] { OnLoaded(); })) StartNew();
        Save();
    }

protected:
    using SavedBase::SavedBase;
    virtual void CreateData() {} // sets the initial data at the first start, or if no file is readable
    // Called after every load. Adapts the data to changed tables and to the current day. Throws if the game cannot
    // continue with this data; then the previous file is tried, then the readable parts of both.
    virtual void OnLoaded() {}
    // Called before each save. Adds the data that was removed after loading because the tables of this release do not
    // have it, so that a newer release finds it again.
    virtual void AddUnknown(Saved&) const {}
    virtual void Subscribe() {} // starts the handlers of events and queries in m_Scope
    Saved m_Saved;

private:
    void StartNew()
    {
        m_Saved = {};
        CreateData();
        OnLoaded();
    }
};

using ArchivedTexts = engine::OrderedMap<std::string, std::string>; // key: module name; value: the module's text
ArchivedTexts CollectArchivedTexts(const std::vector<SavedBase*>& features);
// Replaces the texts of all modules and, if `settings` is not empty, the settings of this device. If a text is
// invalid or cannot be written, changes nothing, returns false and sets `reason`.
bool RestoreArchive(const std::vector<SavedBase*>& features, const ArchivedTexts& texts, std::string& reason,
                    const ArchivedTexts& settings = {});

}
