/*
 * Asks the C library and the system's network interfaces for facts about the device, and creates
 * random ids. Both network queries share one walk over the interface list, whose callback decides
 * when to stop. Nothing is cached, so a later call sees a changed network. A fact that cannot be
 * found is returned as empty text.
 */
#include "game/sdk/device.h"

#include "engine/base/log.h"

#include <arpa/inet.h>
#include <cstdlib>
#include <functional>
#include <ifaddrs.h>
#include <net/if.h>
#include <netpacket/packet.h>
#include <random>

namespace game {

namespace {
void ForEachNetwork(const std::function<bool(const ifaddrs&)>& call) // stops when `call` returns false
{
    ifaddrs* all = nullptr;
    // A failed query looks like a device without networks: the callback is not called, and there
    // is no list to free.
    if (getifaddrs(&all)) return;
    for (const ifaddrs* network = all; network; network = network->ifa_next) {
        // An interface can have a null ifa_addr, which both callbacks would dereference.
        if (network->ifa_addr && !call(*network)) break;
    }
    freeifaddrs(all);
}
}

std::string Device::GetPlatform()
{
#if defined(__ANDROID__)
    return "android";
#elif defined(__APPLE__)
    return "ios";
#else
    return "";
#endif
}

std::string Device::GetRegion()
{
    for (const char* name : {"LC_ALL", "LANG"}) { // example of a value: "de_AT.UTF-8"
        const char* value = std::getenv(name);
        const std::string_view locale = value ? value : "";
        // "de_AT.UTF-8" gives "AT", the two characters from index 3. A value such as "C" is too
        // short, so the next variable is tried.
        if (locale.size() >= 5 && locale[2] == '_') return std::string(locale.substr(3, 2));
    }
    return "";
}

std::string Device::GetIP()
{
    std::string address;
    ForEachNetwork([&](const ifaddrs& network) {
        char text[INET_ADDRSTRLEN];
        if (network.ifa_addr->sa_family == AF_INET &&
            inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(network.ifa_addr)->sin_addr, text, sizeof text))
            address = text;
        return true;
    });
    return address;
}

std::string Device::GetMac()
{
    std::string address;
    ForEachNetwork([&](const ifaddrs& network) {
        if (network.ifa_addr->sa_family != AF_PACKET || network.ifa_flags & IFF_LOOPBACK) return true;
        const auto& link = *reinterpret_cast<const sockaddr_ll*>(network.ifa_addr);
        for (int i = 0; i < link.sll_halen; ++i) {
            constexpr char digits[] = "0123456789ABCDEF";
            // The high four bits come first: the byte 0x4F becomes "4F". No separator is put
            // between bytes.
            address += digits[link.sll_addr[i] >> 4];
            address += digits[link.sll_addr[i] & 15];
        }
        // Goes on to the next interface if this one had an address of length 0.
        return address.empty();
    });
    return address;
}

std::string Device::GetRandomUUID(int length)
{
    static constexpr std::string_view letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
    std::random_device random; // not the game's random numbers: two devices with the same seed would get the same id
    std::uniform_int_distribution<size_t> any(0, letters.size() - 1);
    std::string text;
    for (int i = 0; i < length; ++i) text += letters[any(random)];
    return text;
}

}
