#pragma once
#include "engine/app/forms.h"
#include "engine/base/spelled.h"
#include "game/ui/view.h"

#include <any>

namespace game {

// A form over a package. Its class says what it does; the package says how it looks.
class GameForm : public engine::Form, public View {
protected:
    template <class T>
    const T* Data() const // what it was opened with; none if that is no T
    {
        return std::any_cast<T>(&m_Data);
    }
    template <class T>
    const T& Need() const // an error when it was opened with anything else
    {
        if (const T* data = Data<T>()) return *data;
        engine::Fail("it is opened with a {0}", engine::TypeName<T>());
    }
    void CheckGuide();              // in Opened, where the guide may have to go on
    void ComesUncalled();           // in Opened, in the middle of a fight: fingers that still play press nothing here
    virtual bool ClearsTip() const; // when it closes
    void SetUiSize();               // centres a form that is wider or narrower than the screen

    void OnInit() override;
    void OnOpen(const std::any& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnClose(bool isShutdown) override;
    using engine::Form::m_Scope;

private:
    std::any m_Data;
};

}
