#pragma once

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstring>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <iostream>
#include <spawn.h>
#include <string>
#include <sys/wait.h>
#include <system_error>
#include <thread>
#include <vector>

#include "Base/Files.h"
#include "Base/Text.h"
#include "Services/Backend/PlatformSettings.h"
#include "TestSupport.h"

extern char** environ;

namespace Tornik::Tests
{
// A copy of the game that plays with a backend of this machine. Its files are its own; it ends with this object.
class Program
{
public:
    Program(const Services::Backend::PlatformSettings& backend, std::vector<std::string> options,
            std::string program = TORNIK_PROGRAM)
        : _program(std::move(program)), _options(std::move(options))
    {
        Files::Replace(_folder.File("platform.json"), ToJson(backend));
        _options.insert(_options.begin(), {_program, "--data", _folder.Path});
        Start();
    }
    Program(const Program&) = delete;
    Program& operator=(const Program&) = delete;
    ~Program()
    {
        if (testing::Test::HasFailure())
            std::cout << LastWords() << std::endl;
        End();
    }

    void Start() // also again, with the same files
    {
        _hasEnded = false;
        std::vector<char*> words;
        for (std::string& option : _options)
            words.push_back(option.data());
        words.push_back(nullptr);
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        posix_spawn_file_actions_addopen(&files, 1, _folder.File("output").c_str(), O_WRONLY | O_CREAT | O_APPEND,
                                         0600);
        posix_spawn_file_actions_adddup2(&files, 1, 2);
        const int error = posix_spawn(&_process, _program.c_str(), &files, nullptr, words.data(), environ);
        posix_spawn_file_actions_destroy(&files);
        if (error != 0)
            throw std::system_error(error, std::system_category(), _program);
    }
    void End() // at once, as when the system takes it away
    {
        if (!IsRunning())
            return;
        kill(_process, SIGKILL);
        waitpid(_process, &_status, 0);
        _hasEnded = true;
    }

    void Wait() // until it ends by itself
    {
        while (IsRunning())
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }

    // A file for the game to find.
    void Put(const std::string& name, const std::string& text) const { Files::Replace(_folder.File(name), text); }

    [[nodiscard]] std::string File(const std::string& name) const { return _folder.File(name); }

    void Remove(const std::string& name) const { Files::Delete(_folder.File(name)); }

    [[nodiscard]] std::string Read(const std::string& name) const { return Files::ReadText(_folder.File(name)); }
    [[nodiscard]] bool Has(const std::string& name) const { return Files::Exists(_folder.File(name)); }

    [[nodiscard]] bool IsRunning()
    {
        if (!_hasEnded)
            _hasEnded = waitpid(_process, &_status, WNOHANG) == _process;
        return !_hasEnded;
    }
    [[nodiscard]] int Status() const { return _status; } // 0: it ended well
    // The first line with these words; empty without one.
    [[nodiscard]] std::string LineWith(const std::string& words) const
    {
        const std::string output = Files::ReadText(_folder.File("output"));
        const std::size_t start = output.find(words);
        return start == std::string::npos ? std::string() : output.substr(start, output.find('\n', start) - start);
    }

private:
    // For who has to find out why a test failed: how it ended, where it crashed, and what it said last.
    [[nodiscard]] std::string LastWords()
    {
        constexpr std::size_t most = 3000;
        const std::string how = IsRunning()            ? "still runs"
                                : WIFSIGNALED(_status) ? std::string("was ended: ") + strsignal(WTERMSIG(_status))
                                                       : "has ended with " + std::to_string(WEXITSTATUS(_status));
        const std::string run = Files::TryReadText(File("settings/this-run")).value_or("");
        const std::string stack = run.substr(std::min(run.find(_program), run.size())).c_str();
        const std::string output = Files::TryReadText(File("output")).value_or("");
        return Text::Join(_options, " ") + "\n" + how + ".\n" + stack + "Its last lines:\n" +
               output.substr(output.size() - std::min(output.size(), most));
    }

    TemporaryFolder _folder;
    const std::string _program;
    std::vector<std::string> _options;
    pid_t _process = 0;
    int _status = -1;
    bool _hasEnded = false;
};
}
