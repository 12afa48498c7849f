#pragma once
#include "engine/base/loading.h"
#include "engine/base/registry.h"
#include "engine/base/scope.h"

#include <any>
#include <array>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

namespace engine {

class Forms;
class Widget;

// The number of a row of the form table, or any enumeration's value: `UIFormId::TipsForm`.
struct FormId {
    FormId(int id) : Value(id) {}
    template <class E>
    requires std::is_enum_v<E> FormId(E id) : Value(int(id)) {}
    int Value;
};

struct FormInfo {      // from the form table
    std::string Asset; // the form's class and its component
    std::string Group;
    bool AllowMultiInstance = false;
    bool PauseCoveredUIForm = false; // full-screen forms only
};

class Form : public Living {
public:
    virtual ~Form();
    int Id() const { return m_Id; }
    const std::string& Name() const { return m_Info.Asset; }
    const std::string& Group() const { return m_Info.Group; }
    Widget* Widgets() const { return m_Widgets.Get(); } // the root of its component; none for a class without one
    bool IsOpen() const { return m_IsOpen; }
    bool IsVisible() const { return m_IsOpen && m_IsVisible && !m_IsCovered; }
    void Close(); // once for each opening

protected:
    virtual void OnInit() {} // once
    virtual void OnOpen(const std::any& data) {}
    virtual void OnOpenComplete() {} // the frame after each OnOpen
    virtual void OnUpdate(float elapsed, float realElapsed) {}
    virtual void OnClose(bool isShutdown) {}

    Scope m_Scope; // one opening
    Scope m_Life;  // the form object

private:
    int m_Id = 0;
    FormInfo m_Info;
    Ref<Widget> m_Widgets;
    bool m_IsOpen = false, m_IsVisible = true, m_IsCovered = false;
    int64_t m_Completes = -1; // the frame in which OnOpenComplete is due
    friend class Forms;
};

struct FormOpened { // an event; not when an open form was opened again
    int Id;
    Ref<Form> Opened;
};
struct FormClosed {
    int Id;
};

class Forms {
public:
    static constexpr std::array Groups{"Middle", "Top", "Top2", "Tips", "FlyGold", "Guide", "IpadMask"}; // from below

    Forms();
    ~Forms();

    // Shows the form in the next frame. Until then, a second call without data or with the same number returns the
    // same Loading. An open form gets the new data without closing.
    Loading Open(FormId id, std::any data = {}, const std::string& group = "");
    Loading Preload(FormId id);  // makes it and runs OnInit, nothing else
    void Close(FormId id);       // not open: nothing; several: the newest
    Form* Find(FormId id) const; // open, else none
    template <class T>
    T* Find(FormId id) const
    {
        return dynamic_cast<T*>(Find(id));
    }
    bool IsComing(FormId id) const;
    void SetVisible(FormId id, bool isVisible);
    std::vector<Form*> Opened() const; // from below
    // Hides all groups below "IpadMask", as long as a form shows a scene of its own. Forms keep their visibility.
    void CloseAllCamera() { m_IsCameraOpen = false, Arrange(); }
    void OpenAllCamera() { m_IsCameraOpen = true, Arrange(); }

    // Given by the game at its start.
    void SetTable(std::function<const FormInfo*(int id)> table) { m_Table = std::move(table); }
    template <class... T>
    void Add() // by their own names
    {
        (Add<T>(TypeName<T>()), ...);
    }
    template <class T>
    void Add(const std::string& name)
    {
        m_Classes.Add<T>(name);
        if constexpr (requires { T::Sample(); }) m_Samples[name] = [] { return std::any(T::Sample()); };
    }
    std::any Sample(FormId id) const; // what `static Sample()` of its class gives to open it with, to look at it
    bool Has(FormId id) const;        // a row and a class

    // For the run's loop alone.
    void Appear(); // at the beginning of a frame
    void Update(float elapsed, float realElapsed);
    void End(); // closes all with isShutdown

private:
    struct Wanted {
        int Id;
        std::any Data;
        std::string Group;
        bool IsPreload;
        engine::Answer Answer;
    };
    const FormInfo& Need(int id) const;
    Form& Make(int id);
    void Show(Wanted& wanted);
    void Close(Form& form, bool isShutdown);
    void Begin(Form& form, const std::any& data);
    void Arrange();

    std::function<const FormInfo*(int)> m_Table;
    Registry<Form> m_Classes;
    std::map<std::string, std::any (*)(), std::less<>> m_Samples;
    std::vector<std::unique_ptr<Form>> m_Forms; // all that were made
    std::vector<std::vector<Form*>> m_Groups;   // open ones, the newest last
    std::vector<Wanted> m_Wanted;
    bool m_IsCameraOpen = true;
    friend class Form;
};

}
