# Writes HEADER, with the minute in which a build was made, unless it says so already.
set(stamp "$ENV{TORNIK_BUILD_STAMP}")
if(NOT stamp)
  set(ENV{TZ} UTC)
  execute_process(COMMAND git log -1 --format=%cd --date=format-local:%Y%m%d.%H%M
    OUTPUT_VARIABLE stamp OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
endif()
if(NOT stamp) # a copy without its history
  string(TIMESTAMP stamp "%Y%m%d.%H%M" UTC)
endif()
set(text "#pragma once\n\ninline constexpr const char* BuiltAt = \"${stamp}\";\n")
set(before "")
if(EXISTS ${HEADER})
  file(READ ${HEADER} before)
endif()
if(NOT before STREQUAL text)
  file(WRITE ${HEADER} "${text}")
endif()
