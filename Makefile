# make run    build and run the host program on a simulated module
# make test   build and run all tests
# make bench  build and run the benchmarks
jobs := $(shell nproc)
packages := g++ cmake make libgtest-dev
install = apt-get install -y --no-install-recommends

.PHONY: run test bench tools

run: tools
	cmake -B build >build.log && cmake --build build -j$(jobs) --target host >>build.log || { cat build.log; exit 1; }
	build/bin/host

test: tools
	cmake -B build && cmake --build build -j$(jobs)
	ctest --test-dir build --output-on-failure -j$(jobs)
	@echo "All tests passed."

bench: tools
	dpkg -s libbenchmark-dev >/dev/null 2>&1 || $(install) libbenchmark-dev
	cmake -B build -DDEDOZA_BENCH=ON && cmake --build build -j$(jobs) --target bench
	build/bin/bench

tools:
	@dpkg -s $(packages) >/dev/null 2>&1 || { test "$$(id -u)" = 0 && apt-get update && $(install) $(packages); } || \
	  { echo "Please install: $(packages)"; exit 1; }
