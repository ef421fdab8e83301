#pragma once

#include <cstdint>
#include <limits>
#include <string>
#include <string_view>

// The machine, and the session of the person who plays on it. Pause, resume and quit come from the Application, also
// when the system ends the program; the screen's rates come from its Window.
namespace Tornik::Device
{
// Folders of the game alone, readable by nobody else, made when they are missing. Where they can't be made, writing
// into them fails.
[[nodiscard]] std::string PersistentDataFolder();
[[nodiscard]] std::string DataFile(std::string_view name); // in the first of them
[[nodiscard]] std::string TemporaryCacheFolder();          // whatever can be fetched or made again
[[nodiscard]] std::string SettingsFolder();                // what belongs to this machine and isn't carried to another
// All three in this folder instead, the cache and the settings below it: for tests, and for trials beside one's own
// game.
void KeepFilesIn(const std::string& folder);
// The files belong to this program until it ends, however it ends. False when another one has them: two would write
// over each other's progress. Waits a moment for one that is just ending.
[[nodiscard]] bool ClaimFiles();

[[nodiscard]] std::string HomeFolder(); // of the person at this machine, whose name it may bear

// Stays the same for as long as the game is installed for this user, and says nothing about the machine. Empty, and
// that is just as stable, where nothing can be stored.
[[nodiscard]] std::string UniqueId();
// Of this user on this machine, whatever becomes of the game's files. Tells nobody the number that the system gave the
// machine; empty where there is none, as in many containers.
[[nodiscard]] std::string MachineId(const std::string& file = "/etc/machine-id");

[[nodiscard]] std::string Model();           // "LENOVO ThinkPad X1"; "PC" when the maker didn't say
[[nodiscard]] std::string OperatingSystem(); // "Debian GNU/Linux 12 (bookworm), Linux 6.1.0"
[[nodiscard]] std::string Processor();

// Of the window's context, on the main thread.
struct GraphicsFacts
{
    std::string Device;
    std::string Interface; // "OpenGL ES"
    std::string Version;
};
[[nodiscard]] GraphicsFacts Graphics();

// As the session says: "tr" and "TR"; empty when it doesn't.
[[nodiscard]] std::string Language();
[[nodiscard]] std::string Country();

struct BatteryReading
{
    float Level = -1; // 0..1; below 0 without a battery
    bool IsCharging = false;
    bool IsFull = false;
};
[[nodiscard]] BatteryReading Battery();
[[nodiscard]] bool SavesPower(); // the person has asked the machine to

// Takes its time: some sensors answer after milliseconds.
struct HeatReading
{
    int Level = 0; // 0: nothing to say, 1: warm, 2: the machine slows itself down, 3: it is about to go off
    float Headroom = std::numeric_limits<float>::quiet_NaN(); // used up of what it can bear: 1 is where it slows down
};
[[nodiscard]] HeatReading Heat(const std::string& sensors = "/sys/class/thermal");

struct MemoryReading
{
    std::int64_t Used = 0;     // bytes of the machine's memory that the game fills
    std::int64_t Reserved = 0; // bytes it has asked for
};
[[nodiscard]] MemoryReading Memory();
[[nodiscard]] std::int64_t MostMemory(); // bytes that the game has filled at any time since ForgetMostMemory
void ForgetMostMemory();
[[nodiscard]] int MachineMemory(); // megabytes

// A way out of the machine that isn't loopback, is up and has an address. Whether a server answers is another matter.
[[nodiscard]] bool HasNetwork();

[[nodiscard]] std::string Clipboard();
void SetClipboard(const std::string& text);
// In the person's browser, or the shop of their phone. Anything but a plain https address or one of a shop is refused;
// false also when there is nothing to open it with.
bool OpenWebAddress(const std::string& address);
void KeepAwake(bool on); // holds the screen saver off
}
