#include "TestProgram.h"

int main(int argc, char** argv) {
    return RunTests(argc, argv);
}
