#pragma once
#include <string>

// Information about the device.
namespace game::Device {

std::string GetPlatform(); // "android" or "ios"; empty on a desktop computer
std::string GetRegion();   // two letters of the country; empty: unknown
std::string GetIP();       // IPv4 address of the last network in the system's list; empty: no network
std::string GetMac();      // MAC address of the first network that has one
std::string GetRandomUUID(int length);

}
