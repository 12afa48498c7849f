#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Packets for a network channel: a header of 4 bytes, then the data. The game opens no such channel; it uses HTTP.
namespace game {

enum class PacketType : uint8_t { Undefined, ClientToServer, ServerToClient };

struct PacketHeader {
    game::PacketType PacketType = {};
    int Id = 0, PacketLength = 0;

    static constexpr int Size = 4; // bytes of a packet's header: id and length, 16 bits each, little-endian
    bool IsValid() const { return PacketType != game::PacketType::Undefined && Id > 0 && PacketLength >= 0; }
    void Clear() { Id = PacketLength = 0; }

    std::string Write() const { return {char(Id), char(Id >> 8), char(PacketLength), char(PacketLength >> 8)}; }
    // Returns empty for fewer than 4 bytes.
    static std::optional<PacketHeader> Read(game::PacketType type, std::string_view bytes)
    {
        if (bytes.size() < size_t(Size)) return {};
        const auto number = [&](size_t at) { return int(uint8_t(bytes[at])) | int(uint8_t(bytes[at + 1])) << 8; };
        return PacketHeader{type, number(0), number(2)};
    }
};

// Keep-alive packets without data.
inline constexpr PacketHeader CSHeartBeat{PacketType::ClientToServer, 1, 0},
    SCHeartBeat{PacketType::ServerToClient, 2, 0};

}
