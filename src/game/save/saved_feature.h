#pragma once
#include "game/core/feature.h"
#include "game/save/response_event.h"
#include "game/save/saved_module.h"

#include <string>
#include <vector>

namespace game {

// A feature whose record is a module, for whoever sends and restores them all.
class SavedBase : public Feature {
public:
    const std::string& Module() const { return m_Module; }
    virtual std::string ModuleText() const = 0;
    virtual void TryText(const std::string& text) const = 0; // an error when anything in it does not fit
    virtual void TakeText(const std::string& text) = 0;      // in place of what is there; completed and saved

protected:
    explicit SavedBase(const char* module) : m_Module(module) {}
    bool SaveModule(bool refreshRedTags) const;
    void SaveModuleSoon() const;

private:
    std::string FileText() const;
    std::string m_Module;
};

// A feature with a module of its own: the fields of Saved are its keys. A change goes to memory and to the disk
// before its event is fired, all in one call.
template <class Saved>
class SavedFeature : public SavedBase {
public:
    void Init() override
    {
        if (!LoadModule(Module(), m_Saved, [this] { Complete(); })) Begin();
        Save();
        Listen();
    }
    // False: not on the disk yet. The player is told, and the next save tries again.
    bool Save(bool refreshRedTags = true) { return SaveModule(refreshRedTags); }
    // For what only counts, as often as it will: nobody waits for the disk.
    void SaveSoon() const { SaveModuleSoon(); }

    std::string ModuleText() const override { return game::ModuleText(m_Saved); }
    void TryText(const std::string& text) const override
    {
        Saved saved;
        ReadModule(text, saved);
    }
    void TakeText(const std::string& text) override
    {
        if (!TakeModule(text, m_Saved, [this] { Complete(); })) Begin();
        Save();
    }

protected:
    using SavedBase::SavedBase;
    virtual void Create() {} // first start, or nothing readable is left
    // After every load: what tables gained or lost, what depends on the day. An error: the game cannot go on with
    // what was read, and the copy serves, or what can be rescued.
    virtual void Complete() {}
    virtual void Listen() {} // subscribe in m_Scope
    Saved m_Saved;

private:
    void Begin()
    {
        m_Saved = {};
        Create();
        Complete();
    }
};

// All modules as they are, and all of them replaced, together with the device's settings if any are given. Nothing
// has changed unless every text fits and could be written; `reason` then says why.
using ArchivedTexts = engine::OrderedMap<std::string, std::string>;
ArchivedTexts ArchiveTexts(const std::vector<SavedBase*>& features);
bool RestoreArchive(const std::vector<SavedBase*>& features, const ArchivedTexts& texts, std::string& reason,
                    const ArchivedTexts& settings = {});

}
