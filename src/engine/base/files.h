#pragma once
#include <optional>
#include <string>

namespace engine {

std::optional<std::string> ReadFile(const std::string& path); // none: missing or unreadable

// Beside it first, flushed, then put in its place, so that a crash leaves the old one or the new one. False: it could
// not be written, and the old one stands.
bool WriteFile(const std::string& path, const std::string& bytes);

}
