#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// A finished sound, made from samples between −1 and 1. Its owners are whoever keeps it to play it again, and every
// source on which it still sounds.
namespace Engine
{
class SoundClip
{
public:
    SoundClip(std::string_view name, std::span<const float> samples, int rate);
    ~SoundClip();
    SoundClip(const SoundClip&) = delete;
    SoundClip& operator=(const SoundClip&) = delete;

    const std::string& Name() const { return name; }

private:
    friend class SoundSource;
    // On the device that is open, 0 without one.
    unsigned Buffer() const;

    std::string name;
    std::vector<float> samples;
    int rate;
    mutable unsigned buffer = 0;
    mutable unsigned epoch = 0;
};
}
