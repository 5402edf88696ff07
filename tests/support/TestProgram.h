#pragma once

#include <functional>

// The main function of test programs with windows: the scripted desktop and its clock, the test font, and the
// settings of the United States, all of them new for each test. A program whose main function has nothing to
// add needs none of its own.
int RunTests(int argc, char** argv, const std::function<void()>& start = {},
             const std::function<void()>& end = {});
