#pragma once
#include "engine/app/forms.h"

namespace game {

class MenuForm : public engine::Form {
    void OnInit() override;
};

}
