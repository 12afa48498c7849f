#pragma once
#include "engine/base/json.h"
#include "pack/job.h"

#include <string>

namespace pack {

std::string ClassOf(const std::string& component); // returns BoxCollider for "BoxCollider#2"

// Reports an unknown component class, unknown fields and wrong values.
void CheckComponent(Job& job, const std::string& file, const std::string& component, const engine::Json& fields);
bool HasField(const std::string& component, const std::string& field);
std::string DescribeComponents();                  // returns all component classes with their default values
bool HasModel(Job& job, const std::string& model); // true: the model is a figure or a file in models/

}
