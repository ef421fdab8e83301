#pragma once

#include <cstdint>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>

#include "Core/Meta/Story/DodgeTiming.h"
#include "Core/Meta/Story/FtueFunnel.h"

namespace Tornik::Services
{
// Where event lines go.
class IAnalyticsSink
{
public:
    virtual ~IAnalyticsSink() = default;
    virtual void Log(std::string_view name, const std::string& json) = 0; // one object, without a line end
};

// Notes what players do, a JSON object a line in a file of the device. Nothing is ever sent from here.
class Analytics
{
public:
    static constexpr const char* FileName = "analytics.jsonl";
    static constexpr std::int64_t MaxBytes = 524288; // a longer file begins anew

    // A value as the line has it.
    class Value
    {
    public:
        Value(std::string_view text);
        Value(const char* text) : Value(std::string_view(text)) {}
        Value(const std::string& text) : Value(std::string_view(text)) {}
        Value(bool value) : _json(value ? "true" : "false") {}
        Value(float value);
        Value(std::nullptr_t) : _json("null") {}
        template <typename T>
        requires std::is_integral_v<T> Value(T value) : _json(std::to_string(value)) {}
        [[nodiscard]] const std::string& Json() const { return _json; }

    private:
        std::string _json;
    };
    struct Pair
    {
        std::string_view Key;
        Value Content;
    };
    using Pairs = std::initializer_list<Pair>;

    static void Log(std::string_view name, Pairs pairs = {});       // counts in a funnel too
    static void LogMetric(std::string_view name, Pairs pairs = {}); // the line alone

    static void SessionStart(bool cold); // cold: the program has just begun
    static void SessionEnd();
    static void SetSink(std::shared_ptr<IAnalyticsSink> sink);

    [[nodiscard]] static Core::Meta::FtueFunnel& Funnel();
    [[nodiscard]] static Core::Meta::FtueFunnel& Guide();
    [[nodiscard]] static Core::Meta::DodgeTiming& Dodge();
};
}
