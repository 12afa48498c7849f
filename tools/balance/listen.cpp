#include "balance/listen.h"

#include "balance/enemies.h"
#include "balance/game.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/sound/sounds.h"
#include "game/core/test_component.h"

#include <SDL_mixer.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <complex>
#include <cstdio>
#include <cstdlib>
#include <mutex>
#include <numbers>
#include <thread>

using engine::The;

namespace {

constexpr int Rate = 44100;
constexpr size_t Window = 4096;
std::mutex Lock;
std::vector<int16_t> Heard; // left, right, …

void Record(void*, Uint8* bytes, int size)
{
    const std::lock_guard guard(Lock);
    const auto* samples = reinterpret_cast<const int16_t*>(bytes);
    Heard.insert(Heard.end(), samples, samples + size / 2);
}

// Of both channels together, 0…Window/2.
std::vector<float> Spectrum(const std::vector<int16_t>& sound, size_t at)
{
    std::vector<std::complex<float>> bins(Window);
    for (size_t i = 0; i < Window; ++i) {
        size_t turned = 0; // bits from behind
        for (size_t bit = 1, from = Window / 2; bit < Window; bit *= 2, from /= 2) turned |= i & bit ? from : 0;
        const float hill = 0.5f - 0.5f * std::cos(2 * std::numbers::pi_v<float> * float(i) / Window);
        bins[turned] = hill * float(sound[(at + i) * 2] + sound[(at + i) * 2 + 1]) / 65536;
    }
    for (size_t half = 1; half < Window; half *= 2) {
        for (size_t k = 0; k < half; ++k) {
            const auto turn = std::polar(1.f, -std::numbers::pi_v<float> * float(k) / float(half));
            for (size_t i = k; i < Window; i += half * 2) {
                const auto odd = bins[i + half] * turn;
                bins[i + half] = bins[i] - odd;
                bins[i] += odd;
            }
        }
    }
    std::vector<float> power(Window / 2);
    for (size_t i = 0; i < power.size(); ++i) power[i] = std::norm(bins[i]);
    return power;
}

// The colour of a moment: loudness in 24 bands, without the loudness of the whole.
std::vector<float> Colour(const std::vector<float>& power)
{
    std::vector<float> colour(24);
    for (size_t band = 0; band < colour.size(); ++band) {
        const auto edge = [](size_t i) { return size_t(4 * std::pow(1.28f, float(i))); };
        float sum = 1e-6f;
        for (size_t i = edge(band); i < std::min(edge(band + 1) + 1, power.size()); ++i) sum += power[i];
        colour[band] = std::log(sum);
    }
    float mean = 0, size = 0;
    for (const float value : colour) mean += value / float(colour.size());
    for (float& value : colour) value -= mean, size += value * value;
    for (float& value : colour) value /= std::sqrt(size);
    return colour;
}

void Tell(const char* what, const std::vector<int16_t>& sound)
{
    int peak = 0, clipped = 0;
    double sum = 0;
    for (const int16_t sample : sound) {
        peak = std::max(peak, std::abs(int(sample)));
        clipped += std::abs(int(sample)) >= 32767;
        sum += double(sample) * sample;
    }
    const auto decibels = [](double share) { return 20 * std::log10(std::max(share, 1e-6)); };

    // Bands in octaves, and the longest time that one high tone stands out of everything round it.
    constexpr float edges[] = {40, 150, 500, 2000, 5000, 20000};
    double bands[5] = {}, all = 0;
    int piercing = 0, longest = 0;
    std::vector<float> loudness;
    std::vector<std::vector<float>> blows; // colours of what begins
    int same = 0;
    double alike = 0;
    for (size_t at = 0; (at + Window) * 2 <= sound.size(); at += Window / 2) {
        const std::vector<float> power = Spectrum(sound, at);
        double total = 0;
        size_t loudest = 0;
        for (size_t i = 1; i < power.size(); ++i) {
            const float hertz = float(i) * Rate / Window;
            for (size_t band = 0; band < 5; ++band) {
                if (hertz >= edges[band] && hertz < edges[band + 1]) bands[band] += power[i];
            }
            all += power[i], total += power[i];
            if (hertz > 2000 && (loudest == 0 || power[i] > power[loudest])) loudest = i;
        }
        double tone = 0;
        for (size_t i = loudest - 1; i <= std::min(loudest + 1, power.size() - 1); ++i) tone += power[i];
        piercing = tone > 0.2 * total && total > 1 ? piercing + 1 : 0;
        longest = std::max(longest, piercing);
        loudness.push_back(float(decibels(std::sqrt(total) / Window * 2)));
        if (loudness.size() < 2 || loudness.back() < loudness[loudness.size() - 2] + 4) continue;
        blows.push_back(Colour(power));
        float most = 0;
        for (size_t i = blows.size() - std::min<size_t>(blows.size(), 5); i + 1 < blows.size(); ++i) {
            float sum = 0;
            for (size_t band = 0; band < 24; ++band) sum += blows[i][band] * blows.back()[band];
            most = std::max(most, sum);
        }
        alike += most, same += most > 0.97f;
    }
    std::sort(loudness.begin(), loudness.end());
    const auto part = [&](double share) { return loudness[size_t(share * double(loudness.size() - 1))]; };
    std::printf("%-7s %3.0f s  loudness %5.1f dB  peak %5.1f dB  clipped %d  quiet/middle/loud %.0f/%.0f/%.0f dB\n",
                what, double(sound.size()) / 2 / Rate, decibels(std::sqrt(sum / double(sound.size())) / 32768),
                decibels(peak / 32768.0), clipped, part(0.1), part(0.5), part(0.9));
    std::printf("        spectrum: below 150 Hz %.0f%%, 500 %.0f%%, 2000 %.0f%%, 5000 %.0f%%, above %.1f%%; longest "
                "high tone %.2f s; %d of %d blows as one "
                "just heard (on average %.0f%% alike)\n",
                bands[0] / all * 100, bands[1] / all * 100, bands[2] / all * 100, bands[3] / all * 100,
                bands[4] / all * 100, float(longest) * Window / 2 / Rate, same, int(blows.size()),
                alike / double(std::max<size_t>(blows.size(), 1)) * 100);
}

std::vector<int16_t> Hear(Game& game, Player player, int seconds)
{
    {
        const std::lock_guard guard(Lock);
        Heard.clear();
    }
    auto next = std::chrono::steady_clock::now();
    for (int frame = 0; frame < seconds * 60; ++frame) {
        game.Frame(player);
        next += std::chrono::microseconds(16667);
        std::this_thread::sleep_until(next);
    }
    const std::lock_guard guard(Lock);
    return Heard;
}

void Keep(const char* name, const std::vector<int16_t>& sound) // as a file to listen to
{
    std::FILE* file = std::fopen(name, "wb");
    if (!file) return;
    const uint32_t size = uint32_t(sound.size() * 2);
    const uint32_t numbers[] = {0x46464952, size + 36, 0x45564157, 0x20746d66, 16,  0x00020001,
                                Rate,       Rate * 4,  0x00100004, 0x61746164, size};
    std::fwrite(numbers, 4, std::size(numbers), file);
    std::fwrite(sound.data(), 2, sound.size(), file);
    std::fclose(file);
    std::printf("        %s\n", name);
}

}

int Listen()
{
    setenv("SDL_AUDIODRIVER", "dummy", 1); // mixes in real time, for nobody
    const auto open = [] {                 // it closes with the game
        engine::Sounds::OpenDevice();
        Mix_SetPostMix(Record, nullptr);
    };
    const auto listen = [](Game& game, const char* what, Player player) {
        const auto heard = Hear(game, player, 60);
        Tell(what, heard);
        Keep(engine::Format("build/{0}.wav", what).c_str(), heard);
    };
    {
        open();
        Game game(3);
        game.ToLobby();
        listen(game, "lobby", Player::StandsStill);
        game.ToBattle(1031);
        listen(game, "battle", Player::StepsBack);
    }
    open();
    Game game(4);
    game.ToLobby();
    game.ToBattle(1081, {1001, 1004, 1005, 1006, 1007, 1008, 1009}, 12);
    listen(game, "heroes", Player::StepsBack);
    engine::The<game::Test::TestComponent>().IsRoleInvincible = true;
    for (int elite = 3101; elite <= 3109; ++elite) CallEnemy(game, elite, float(elite - 3101) * 40);
    listen(game, "elites", Player::StandsStill);
    return 0;
}
