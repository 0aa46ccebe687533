// What every program has in its own file, whatever the language.
#pragma once

#define IDI_PROGRAM 1
