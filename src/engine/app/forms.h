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

// The id of a row in the form table. Also accepts any enumeration value: `UIFormId::TipsForm`.
struct FormId {
    FormId(int id) : Value(id) {}
    template <class E>
    requires std::is_enum_v<E> FormId(E id) : Value(int(id)) {}
    int Value;
};

struct FormInfo {      // a row of the form table
    std::string Asset; // name of both the form's class and its widget tree
    std::string Group;
    bool AllowMultiInstance = false;
    bool PauseCoveredUIForm = false; // hides and pauses the forms below it in its group; only for full-screen forms
};

class Form : public RefTarget {
public:
    virtual ~Form();
    int Id() const { return m_Id; }
    const std::string& Name() const { return m_Info.Asset; }
    const std::string& Group() const { return m_Info.Group; }
    Widget* RootWidget() const { return m_Widgets.Get(); } // root of the form's widgets; null: a form without widgets
    bool IsOpen() const { return m_IsOpen; }
    bool IsVisible() const { return m_IsOpen && m_IsVisible && !m_IsCovered; }
    void Close(); // does nothing if the form is closed

protected:
    virtual void OnInit() {} // called once, when the form object is created
    virtual void OnOpen(const std::any& data) {}
    virtual void OnOpenComplete() {} // called in the frame after each OnOpen
    virtual void OnUpdate(float elapsed, float realElapsed) {}
    virtual void OnClose(bool isShutdown) {}
    virtual void OnUncovered() {} // called when a form above this one has closed

    Scope m_Scope; // open from OnOpen to OnClose

private:
    int m_Id = 0;
    FormInfo m_Info;
    Ref<Widget> m_Widgets;
    bool m_IsOpen = false, m_IsVisible = true, m_IsCovered = false;
    int64_t m_CompleteFrame = -1; // frame in which OnOpenComplete is due; -1: not due
    friend class Forms;
};

struct FormOpened { // event: a form has opened; not fired when an open form receives new data
    int Id;
    Ref<engine::Form> Form;
};
struct FormClosed {
    int Id;
};

class Forms {
public:
    // The groups of forms, from back to front.
    static constexpr std::array Groups{"Middle", "Top", "Top2", "Tips", "FlyGold", "Guide", "IpadMask"};

    Forms();
    ~Forms();

    // Opens the form in the next frame. Until then, further calls without data or with the same int as data return
    // the same Loading. An open form receives the new data in OnOpen, without closing.
    Loading Open(FormId id, std::any data = {}, const std::string& group = "");
    Loading Preload(FormId id);  // only creates the form and calls OnInit
    void Close(FormId id);       // a form that is not open: does nothing; several instances: closes the newest
    Form* Find(FormId id) const; // null: the form is not open
    template <class T>
    T* Find(FormId id) const
    {
        return dynamic_cast<T*>(Find(id));
    }
    bool IsPending(FormId id) const;
    void SetVisible(FormId id, bool isVisible);
    std::vector<Form*> OpenedForms() const; // all open forms, from back to front
    // Hides all forms except those of the group "IpadMask" until OpenAllCamera is called, so that a form can show its
    // own scene. Does not change what SetVisible has set.
    void CloseAllCamera()
    {
        m_IsCameraOpen = false;
        Arrange();
    }
    void OpenAllCamera()
    {
        m_IsCameraOpen = true;
        Arrange();
    }

    // Sets the function that finds rows of the form table. The game calls SetTable when it starts.
    void SetTable(std::function<const FormInfo*(int id)> table) { m_Table = std::move(table); }
    template <class... T>
    void Add() // registers classes under their own names
    {
        (Add<T>(TypeName<T>()), ...);
    }
    template <class T>
    void Add(const std::string& name)
    {
        m_Classes.Add<T>(name);
        if constexpr (requires { T::Sample(); }) m_Samples[name] = [] { return std::any(T::Sample()); };
    }
    std::any Sample(FormId id) const; // data for a preview, from `static Sample()` of the form's class
    bool Has(FormId id) const;        // false: the form has no row in the form table or no class

    // Only App calls OpenPending, Update and End.
    void OpenPending(); // opens pending forms, at the beginning of a frame
    void Update(float elapsed, float realElapsed);
    void End(); // closes all forms; OnClose receives isShutdown = true

private:
    struct PendingOpen {
        int Id;
        std::any Data;
        std::string Group;
        bool IsPreload;
        engine::LoadPromise Promise;
    };
    const FormInfo& Need(int id) const;
    Form& Make(int id);
    void Show(PendingOpen& pending);
    void Close(Form& form, bool isShutdown);
    void Begin(Form& form, const std::any& data);
    void Arrange();

    std::function<const FormInfo*(int)> m_Table;
    Registry<Form> m_Classes;
    std::map<std::string, std::any (*)(), std::less<>> m_Samples;
    std::vector<std::unique_ptr<Form>> m_Forms; // open forms, and closed ones for reuse
    std::vector<std::vector<Form*>> m_Groups;   // open forms by group, the newest last
    std::vector<PendingOpen> m_Pending;
    bool m_IsCameraOpen = true;
    friend class Form;
};

}
