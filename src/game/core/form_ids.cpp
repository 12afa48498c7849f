/*
 * Converts form ids to their names and back; FormByName returns an optional, so callers must
 * handle unknown names.
 */
#include "game/core/form_ids.h"

#include "engine/base/type_names.h"

namespace game {

constexpr auto EnumNames(UIFormId) { return engine::NamesUpTo<UIFormId(399)>(); } // 399: room for new form ids

std::string FormName(UIFormId id) { return std::string(engine::NameOf(id)); }

std::optional<UIFormId> FormByName(std::string_view name) { return engine::FromName<UIFormId>(name); }

}
