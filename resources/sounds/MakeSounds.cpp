// Makes the sounds of the table: cards, chips and a knock on wood.
// Usage: make_sounds <folder> <name>...

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <fstream>
#include <functional>
#include <iostream>
#include <map>
#include <numbers>
#include <random>
#include <string>
#include <vector>

namespace {

constexpr int SampleRate = 44100;

using TSound = std::vector<double>;

int Samples(double milliseconds) {
    return static_cast<int>(milliseconds * SampleRate / 1000);
}

// Mixes a part into a sound, which grows as needed.
void Add(TSound& sound, double atMilliseconds, const TSound& part, double gain) {
    const size_t start = Samples(atMilliseconds);
    sound.resize(std::max(sound.size(), start + part.size()));
    for (size_t i = 0; i < part.size(); ++i)
        sound[start + i] += gain * part[i];
}

// A state-variable filter. Its frequency may move while it runs.
class TFilter {
public:
    double BandPass(double input, double frequency, double q) {
        Run(input, frequency, q);
        return Band_ / q;
    }
    double HighPass(double input, double frequency) {
        constexpr double butterworth = std::numbers::sqrt2 / 2;
        return Run(input, frequency, butterworth);
    }

private:
    double Run(double input, double frequency, double q) {
        const double g = std::tan(std::numbers::pi * frequency / SampleRate);
        const double high = (input - (1 / q + g) * BandState_ - LowState_) / (1 + g / q + g * g);
        Band_ = g * high + BandState_;
        const double low = g * Band_ + LowState_;
        BandState_ = g * high + Band_;
        LowState_ = g * Band_ + low;
        return high;
    }

    double Band_ = 0;
    double BandState_ = 0;
    double LowState_ = 0;
};

// Noise from -1 to 1. Every part starts its own, with its own seed, so that each build makes the same sounds.
class TNoise {
public:
    explicit TNoise(unsigned seed) : Random_(seed) {}
    double Next() { return Random_() / 2147483647.5 - 1; }

private:
    std::mt19937 Random_;
};

// One way in which a struck body rings.
struct TMode {
    double Frequency;
    double DecayMilliseconds;
    double Gain;
};

TSound Ring(const std::vector<TMode>& modes, double pitch) {
    TSound sound;
    for (const TMode& mode : modes) {
        TSound part(Samples(8 * mode.DecayMilliseconds));
        for (size_t i = 0; i < part.size(); ++i) {
            const double time = static_cast<double>(i) / SampleRate;
            part[i] = std::exp(-1000 * time / mode.DecayMilliseconds) *
                      std::sin(2 * std::numbers::pi * mode.Frequency * pitch * time);
        }
        Add(sound, 0, part, mode.Gain);
    }
    return sound;
}

// The noise of the contact itself: there at once, gone within a few milliseconds.
TSound Crack(double frequency, double q, double decayMilliseconds, unsigned seed) {
    TSound sound(Samples(8 * decayMilliseconds));
    TNoise noise(seed);
    TFilter filter;
    for (size_t i = 0; i < sound.size(); ++i) {
        const double time = 1000.0 * i / SampleRate;
        sound[i] = std::exp(-time / decayMilliseconds) * filter.BandPass(noise.Next(), frequency, q);
    }
    return sound;
}

struct THit {
    double AtMilliseconds;
    double Gain;
    double Pitch;
};

// Chips of clay are stiff and dull: high, unrelated tones that die at once.
TSound Chips(const std::vector<THit>& hits) {
    TSound sound;
    unsigned seed = 1;
    for (const THit& hit : hits) {
        Add(sound, hit.AtMilliseconds,
            Ring({{2350, 4.5, .7}, {3480, 3.5, 1}, {4710, 2.8, .8}, {6240, 2, .5}}, hit.Pitch), hit.Gain);
        Add(sound, hit.AtMilliseconds, Crack(4200 * hit.Pitch, .8, 2, ++seed), 2 * hit.Gain);
        Add(sound, hit.AtMilliseconds, Ring({{210, 9, .35}}, hit.Pitch), hit.Gain);
    }
    return sound;
}

// Knuckles on the rail: the wood booms, the skin dampens.
TSound Knocks(const std::vector<THit>& hits) {
    TSound sound;
    unsigned seed = 50;
    for (const THit& hit : hits) {
        Add(sound, hit.AtMilliseconds,
            Ring({{128, 26, .8}, {197, 22, 1}, {318, 13, .7}, {540, 6, .3}}, hit.Pitch), hit.Gain);
        Add(sound, hit.AtMilliseconds, Crack(700 * hit.Pitch, .7, 3, ++seed), .8 * hit.Gain);
    }
    return sound;
}

// A card over felt: a breath of noise that swells and sinks in pitch as the card slows down.
TSound Slide(double milliseconds, double frequency, unsigned seed) {
    TSound sound(Samples(milliseconds));
    TNoise noise(seed);
    TFilter first, second;
    for (size_t i = 0; i < sound.size(); ++i) {
        const double part = static_cast<double>(i) / sound.size();
        const double swell = std::pow(std::sin(std::numbers::pi * std::sqrt(part)), 2);
        const double centre = frequency * (1.3 - .7 * part);
        sound[i] = swell * second.BandPass(first.BandPass(noise.Next(), centre, .7), centre, .7);
    }
    return sound;
}

// The edge of a card that springs back.
TSound Snap(double pitch, unsigned seed) {
    TSound sound = Ring({{870, 4, .35}, {1640, 3, .3}}, pitch);
    Add(sound, 0, Crack(3300 * pitch, .6, 4, seed), 1.5);
    return sound;
}

TSound DealtCard(double pitch, unsigned seed) {
    TSound sound = Slide(75, 3000 * pitch, seed);
    Add(sound, 30, Snap(pitch, seed + 1), 1.4);
    return sound;
}

// Two cards pushed away, one just behind the other, which drop on the pile.
TSound FoldedCards(double milliseconds, double pitch, unsigned seed) {
    TSound sound = Slide(milliseconds, 2100 * pitch, seed);
    Add(sound, 22, Slide(milliseconds, 2500 * pitch, seed + 1), .7);
    Add(sound, .62 * milliseconds, Crack(900 * pitch, .7, 7, seed + 2), .5);
    return sound;
}

// Two halves of the deck run into each other, faster and faster, and are pushed together.
TSound Riffle(int cards, double pitch, unsigned seed) {
    constexpr double length = 300;
    TSound sound;
    TNoise unevenness(seed);
    for (int card = 0; card < cards; ++card) {
        const double part = static_cast<double>(card) / cards;
        const double at = length * std::pow(part, .8) + 2 * (1 + unevenness.Next());
        const double gain = .55 + .35 * part + .15 * unevenness.Next();
        Add(sound, at, Snap(pitch * (.85 + .25 * part), seed + card), gain);
    }
    Add(sound, length + 5, Slide(70, 2400 * pitch, seed), .9);
    return sound;
}

const std::map<std::string, std::function<TSound()>> Sounds = {
    // One or two chips for a blind, a few for a call, a stack for a raise.
    {"bet1",
     [] {
         return Chips({{0, 1, 1}, {47, .45, 1.05}, {74, .2, 1.04}});
     }},
    {"bet2",
     [] {
         return Chips({{0, .9, .94}, {31, .7, 1.08}, {70, .3, 1}});
     }},
    {"bet3",
     [] {
         return Chips({{0, .8, 1}, {36, 1, .93}, {68, .7, 1.07}, {92, .35, 1.02}});
     }},
    {"bet4",
     [] {
         return Chips({{0, 1, .96}, {28, .7, 1.1}, {62, .9, 1.01}, {84, .4, .97}});
     }},
    {"raise1",
     [] {
         return Chips(
             {{0, .8, .92}, {24, .7, 1.05}, {45, .9, .98}, {66, .7, 1.1}, {90, 1, .9}, {118, .4, 1}});
     }},
    {"raise2",
     [] {
         return Chips(
             {{0, 1, .9}, {30, .6, 1.02}, {52, .7, 1.08}, {70, .8, .96}, {85, .7, 1.04}, {97, .5, 1.1}});
     }},
    {"raise3",
     [] {
         return Chips(
             {{0, .6, 1.06}, {19, .7, .97}, {37, .8, 1.03}, {54, .8, .94}, {72, 1, 1}, {110, .6, .9}});
     }},
    {"check1",
     [] {
         return Knocks({{0, 1, 1}, {115, .85, 1.04}});
     }},
    {"check2",
     [] {
         return Knocks({{0, .9, .93}, {100, 1, .96}});
     }},
    {"fold1", [] { return FoldedCards(150, 1, 100); }},
    {"fold2", [] { return FoldedCards(170, .92, 110); }},
    {"fold3", [] { return FoldedCards(140, 1.1, 120); }},
    {"fold4", [] { return FoldedCards(160, 1.04, 130); }},
    {"deal1", [] { return DealtCard(1, 200); }},
    {"deal2", [] { return DealtCard(1.07, 210); }},
    {"deal3", [] { return DealtCard(.93, 220); }},
    {"deal4", [] { return DealtCard(1.03, 230); }},
    {"deal5", [] { return DealtCard(.97, 240); }},
    {"suffle1", [] { return Riffle(26, 1, 300); }},
    {"suffle2", [] { return Riffle(30, .94, 400); }},
};

// The loudness of the loudest 50 milliseconds, without the low frequencies that small loudspeakers and ears
// hardly render.
double Loudness(const TSound& sound) {
    const size_t window = Samples(50);
    TFilter filter;
    std::vector<double> energy = {0};
    for (double sample : sound)
        energy.push_back(energy.back() + std::pow(filter.HighPass(sample, 160), 2));
    double loudest = 0;
    for (size_t i = 0; i < energy.size(); ++i)
        loudest = std::max(loudest, energy[i] - energy[i < window ? 0 : i - window]);
    return std::sqrt(loudest / window);
}

// Removes frequencies too low to hear, fades the sound in and out, and gives all sounds the same loudness.
void Finish(TSound& sound) {
    constexpr double wantedLoudness = .075;
    TFilter filter;
    for (double& sample : sound)
        sample = filter.HighPass(sample, 60);

    const size_t fadeIn = Samples(.3);
    const size_t fadeOut = Samples(12);
    for (size_t i = 0; i < fadeIn; ++i)
        sound[i] *= static_cast<double>(i) / fadeIn;
    for (size_t i = 0; i < fadeOut; ++i)
        sound[sound.size() - 1 - i] *= static_cast<double>(i) / fadeOut;

    const double gain = wantedLoudness / Loudness(sound);
    for (double& sample : sound)
        sample *= gain;
}

void WriteNumber(std::ostream& out, uint32_t value, int bytes) {
    for (int i = 0; i < bytes; ++i)
        out.put(static_cast<char>(value >> (8 * i)));
}

// A wave file with one channel of 16 bits.
void Write(std::ostream& out, const TSound& sound) {
    const uint32_t size = 2 * static_cast<uint32_t>(sound.size());
    out << "RIFF";
    WriteNumber(out, 36 + size, 4);
    out << "WAVEfmt ";
    WriteNumber(out, 16, 4);
    WriteNumber(out, 1, 2); // uncompressed
    WriteNumber(out, 1, 2); // channels
    WriteNumber(out, SampleRate, 4);
    WriteNumber(out, 2 * SampleRate, 4);
    WriteNumber(out, 2, 2);
    WriteNumber(out, 16, 2);
    out << "data";
    WriteNumber(out, size, 4);
    for (double sample : sound)
        WriteNumber(out, static_cast<uint32_t>(std::lround(32767 * std::clamp(sample, -1.0, 1.0))), 2);
}

} // namespace

int main(int argc, char** argv) {
    for (int i = 2; i < argc; ++i) {
        const auto recipe = Sounds.find(argv[i]);
        if (recipe == Sounds.end()) {
            std::cerr << "make_sounds: there is no sound " << argv[i] << '\n';
            return EXIT_FAILURE;
        }
        TSound sound = recipe->second();
        Finish(sound);
        const std::string path = std::string(argv[1]) + '/' + argv[i];
        std::ofstream file(path, std::ios::binary);
        Write(file, sound);
        if (!file.flush()) {
            std::cerr << "make_sounds: can't write " << path << '\n';
            return EXIT_FAILURE;
        }
    }
}
