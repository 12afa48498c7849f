#pragma once
#include "engine/app/forms.h"
#include "engine/base/type_names.h"
#include "game/ui/view.h"

#include <any>

namespace game {

// A form made from an interface package. The class defines its behaviour, the package its appearance.
class GameForm : public engine::Form, public View {
public:
    virtual bool ClearsTip() const; // true: opening or closing the form removes the floating message

protected:
    template <class T>
    const T* Data() const // data passed to Open; null if it is not a T
    {
        return std::any_cast<T>(&m_Data);
    }
    template <class T>
    const T& Need() const // data passed to Open; throws if it is not a T
    {
        if (const T* data = Data<T>()) return *data;
        engine::Fail("this form must be opened with a {0}", engine::TypeName<T>());
    }
    void CheckGuide(); // call in OnOpened if the guide may continue in this form
    void SetUiSize();  // centres a form that is wider or narrower than the screen

    void OnInit() override;
    void OnOpen(const std::any& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnClose(bool isShutdown) override;
    void OnUncovered() override;
    using engine::Form::m_Scope;

private:
    std::any m_Data;
};

}
