# Run at each build, as a script: notes in FILE which commit is being built. The file stays empty outside a checkout.
execute_process(COMMAND git rev-parse --short HEAD OUTPUT_VARIABLE commit OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
file(CONFIGURE OUTPUT ${FILE} CONTENT "${commit}")
