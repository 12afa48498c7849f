#pragma once
#include "engine/base/json.h"
#include "pack/job.h"

#include <string>

namespace pack {

std::string ClassOf(const std::string& component); // "BoxCollider#2" is a BoxCollider

// Tells an unknown class and fields that it does not have or that do not fit.
void CheckComponent(Job& job, const std::string& file, const std::string& component, const engine::Json& fields);
bool HasField(const std::string& component, const std::string& field);
std::string DescribeComponents();                  // all classes with their fields as they begin
bool HasModel(Job& job, const std::string& model); // a figure, or a file of models/

}
