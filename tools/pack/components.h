#pragma once
#include "engine/base/json.h"
#include "pack/job.h"

#include <string>

namespace pack {

std::string ClassOf(const std::string& component); // BoxCollider for "BoxCollider#2"

// Reports an unknown component class, unknown fields and wrong values.
void CheckComponent(Job& job, const std::string& file, const std::string& component, const engine::Json& fields);
bool HasField(const std::string& component, const std::string& field);
std::string DescribeComponents();                  // all classes, with the default values of their fields
bool HasModel(Job& job, const std::string& model); // true: a figure or a file in models/

}
