#pragma once
#include <cmath>
#include <numbers>

namespace pack {

// Filters a sound so that its mean square is its loudness for human ears: bass becomes weaker, high tones become
// stronger (the K filter of ITU-R BS.1770). Each channel needs its own filter.
class EarFilter {
public:
    EarFilter()
    {
        const auto bend = [](double hertz) { return std::tan(std::numbers::pi * hertz / 44100); };
        double k = bend(1681.974450955533);
        const double q = 0.7071752369554196, high = std::pow(10, 3.999843853973347 / 20),
                     band = std::pow(high, 0.4996667741545416);
        double a0 = 1 + k / q + k * k;
        m_Shelf = {(high + band * k / q + k * k) / a0, 2 * (k * k - high) / a0, (high - band * k / q + k * k) / a0,
                   2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
        k = bend(38.13547087602444);
        const double q2 = 0.5003270373238773;
        a0 = 1 + k / q2 + k * k;
        m_Floor = {1, -2, 1, 2 * (k * k - 1) / a0, (1 - k / q2 + k * k) / a0};
    }
    float operator()(float in) { return float(m_Floor(m_Shelf(in))); }

private:
    struct Filter {
        double B0, B1, B2, A1, A2;
        double Z1 = 0, Z2 = 0;
        double operator()(double in)
        {
            const double out = B0 * in + Z1;
            Z1 = B1 * in - A1 * out + Z2;
            Z2 = B2 * in - A2 * out;
            return out;
        }
    };
    Filter m_Shelf{}, m_Floor{};
};

// Returns the loudness for the sum of both channels' mean squares.
inline double Lufs(double power) { return -0.691 + 10 * std::log10(power + 1e-10); }

}
