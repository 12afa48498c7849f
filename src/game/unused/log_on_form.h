#pragma once
#include "engine/gui/widget.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"

namespace game {

// Shows a page of the interface while its object is active. The page needs no row in the form table.
class LogOnForm : public engine::Component {
public:
    engine::Widget* UI() const { return m_UI.Get(); }
    void Fields(Archive& a) override { a("m_UIPanel", m_UIPanel); }
    void OnEnable() override;

private:
    std::string m_UIPanel; // address of the page: "Ui_Mall/MallForm"
    Ref<engine::Widget> m_UI;
};

}
