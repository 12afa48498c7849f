#pragma once
#include <string>

// What the machine tells of itself.
namespace game::Device {

std::string GetPlatform(); // "android", "ios", or empty on a desk
std::string GetRegion();   // the two letters of its country; empty when it names none
std::string GetIP();       // the last IPv4 address of its networks; empty without any
std::string GetMac();      // of its first network that has an address
std::string GetRandomUUID(int length);

}
