"""./play builds and starts the game for whoever comes, in whosever folder, and everybody plays on where he has saved.

The scripts are the real ones, in a folder and with homes of their own. Stubs stand for Debian's packages, the compiler
and the game, which tells who plays where. Only root can be several people, so other users skip those tests.
"""
import os
import shutil
import subprocess
import tempfile
import time
import unittest
from pathlib import Path

PROJECT = Path(__file__).resolve().parents[1]
ROOT, ANNA, BERT, UNKNOWN = 0, 4001, 4002, 4003  # the last has no account
IS_ROOT = os.geteuid() == ROOT
SAVED = ".local/share/lower-gasket-motors"
STUBS = {
    # All that the scripts name is there, or serves as well, except for the words in the file `missing`.
    "dpkg-query": r"""
        sed 's/\$clang/-19/g; s/curl4-openssl/curl4-gnutls/' "$TOOLS"/{install,common}.sh | tr -s ' "()' '\n' | grep -vxF -f "$STUBS/missing" | sed 's/$/ installed/'""",
    "apt-get": '[[ $* == *--no-remove* ]] && echo - >"$STUBS/missing"',
    "apt-cache": '[ "$2" != clang ] || yes "Version: 1:14.0" | head -n 20000',
    "sudo": "exit 1",
    "env": 'PATH=$STUBS:$PATH exec /usr/bin/env "${@/#PATH=*/PATH=$STUBS:$PATH}"',  # so that the build finds the next two
    "cmake": '[ -z "${CPATH:-}" ] && rm -f build/gasket && echo "$PWD" >build/CMakeCache.txt',
    "ninja": '[ "$PWD" = "$(cat build/CMakeCache.txt)" ] && if [ ! -e build/gasket ]; then cp "$STUBS/gasket" build/; fi',
    "gasket": f"""
        if [ -z "$DISPLAY" ]; then mkdir -p "$(dirname "$0")/pictures/tour" && exec echo "takes pictures"; fi
        mkdir -p ~/{SAVED} && echo >~/{SAVED}/saved && echo "$(id -u) plays in $(basename ~)" """,
}


def run(*command, **options):
    return subprocess.run([str(word) for word in command], text=True, capture_output=True, **options)


class Start(unittest.TestCase):
    def setUp(self):
        if IS_ROOT and run("unshare", "--mount", "true").returncode != 0:
            self.skipTest("without a name space for mounts, root would play in his real home")
        self.place = Path(tempfile.mkdtemp(dir="/tmp"))
        self.addCleanup(shutil.rmtree, self.place)
        self.place.chmod(0o755)
        self.game, self.stubs = self.place / "game", self.place / "stubs"
        shutil.copytree(PROJECT / "tools", self.game / "tools")
        shutil.copy(PROJECT / "play", self.game)
        for folder in "src", "res", "content":
            (self.game / folder).mkdir()
        self.stubs.mkdir()
        for name, lines in STUBS.items():
            self.stub(name, lines)
        self.lack("-")
        self.homes = {ROOT: self.place / "root", ANNA: self.place / "anna", BERT: self.place / "bert"}
        accounts = [f"{home.name}:x:{id}:{id}::{home}:/bin/sh\n" for id, home in self.homes.items()]
        (self.place / "passwd").write_text("".join(accounts))
        for id, home in self.homes.items():
            home.mkdir(0o700)
            self.give(id, home)

    def stub(self, name, lines):
        (self.stubs / name).write_text(f"#!/bin/bash\nSTUBS={self.stubs} PATH=/usr/bin:/bin\n{lines}\n")
        (self.stubs / name).chmod(0o755)

    def lack(self, package):
        (self.stubs / "missing").write_text(package + "\n")

    def give(self, id, *folders):
        if IS_ROOT:
            run("chown", "-R", f"{id}:{id}", *folders, check=True)

    def start(self, id=ROOT, shell="bash", **variables):
        """What ./play says to that user, or to whoever we are."""
        as_user = []
        if IS_ROOT:
            as_user = ["unshare", "--mount", "sh", "-c", 'mount --bind "$0" /etc/passwd && exec "$@"', self.place / "passwd",
                       "setpriv", f"--reuid={id}", f"--regid={id}", "--clear-groups"]
        # CPATH is of some other project; the build must not see it.
        variables = {"DISPLAY": ":0", "HOME": str(self.homes[id]), "PATH": f"{self.stubs}:/usr/bin:/bin",
                     "TOOLS": str(self.game / "tools"), "CPATH": "/conda/include"} | variables
        result = run(*as_user, shell, self.game / "play", cwd=self.place, env=variables, start_new_session=True)
        return result.stdout + result.stderr


class OnePerson(Start):
    def test_the_folder_may_be_moved(self):
        self.start()
        self.game = self.game.rename(self.place / "größer, with spaces")
        self.assertIn("plays", self.start())
        self.game = self.game.rename(self.place / "game [2]")
        self.assertIn("Rename the folder", self.start())

    def test_a_copy_by_way_of_a_stick_that_knows_no_programs_starts(self):
        run("find", self.game, "-type", "f", "-exec", "chmod", "-x", "{}", "+", check=True)
        self.assertIn("plays", self.start(shell="sh"))

    def test_what_comes_with_an_older_time_is_built_once(self):
        source, log = self.game / "src/new.cpp", self.game / "build/.ninja_log"
        self.start()
        log.touch()
        time.sleep(0.02)
        source.touch()
        os.utime(source, (0, 0))
        self.assertIn("plays", self.start())
        self.assertGreater(source.stat().st_mtime, log.stat().st_mtime)
        os.utime(source, (0, 0))
        os.utime(log, (1, 1))  # both came from a backup
        self.start()
        self.assertEqual(source.stat().st_mtime, 0)

    def test_only_packages_that_the_game_uses_begin_the_build_afresh(self):
        versions = self.stubs / "versions"
        self.stub("dpkg-query", f"""
            [[ "$*" == *Version* ]] || exec {self.stubs}/all_there "$@"
            while read -r name version; do
                for word; do [[ $name != $word ]] || echo "$version"; done
            done <{versions}""")
        self.stub("all_there", STUBS["dpkg-query"])
        for package, built in [("nlohmann-json3-dev", True), ("libboost-dev", False), ("libcurl4-gnutls-dev", True)]:
            versions.write_text(f"{package} 1\n")
            self.stub("gasket", "echo the old game")
            self.start()
            self.stub("gasket", "echo the new game")
            versions.write_text(f"{package} 2\n")
            with self.subTest(package):
                self.assertIn("the new game" if built else "the old game", self.start())

    def test_files_from_the_future_come_back_to_the_present(self):
        tomorrow = time.time() + 86400
        source, of_git, log = self.game / "src/new.cpp", self.game / ".git/index", self.game / "build/.ninja_log"
        of_git.parent.mkdir()
        for file in source, of_git:
            file.touch()
            os.utime(file, (tomorrow, tomorrow))
        self.assertIn("plays", self.start())
        self.assertLess(source.stat().st_mtime, tomorrow)
        self.assertEqual(of_git.stat().st_mtime, tomorrow)
        log.touch()
        self.stub("gasket", "echo the new game")
        self.assertIn("plays", self.start())
        os.utime(log, (tomorrow, tomorrow))  # what was built then would pass for newer than today's changes
        self.assertIn("the new game", self.start())

    def test_a_shell_that_looks_for_folders_elsewhere_builds_here(self):
        (self.place / "other/tools").mkdir(parents=True)
        variables = {"CDPATH": str(self.place / "other"), "PATH": f"{self.stubs}:/usr/bin:/bin", "TOOLS": "tools"}
        run("bash", "tools/build.sh", "gasket", cwd=self.game, env=variables)
        self.assertTrue((self.game / "build/gasket").exists())

    def test_the_list_of_headers_names_no_folder(self):
        self.game = self.game.rename(self.place / "anna's game")
        build, source = self.game / "build", self.game / "src/a.cpp"
        build.mkdir()
        (self.game / "src/a.h").touch()
        source.write_text("#include <a.h>\n")
        compiler = shutil.which("clang++-19") or "clang++"
        run(self.game / "tools/cached_compile.sh", compiler, f"-I{self.game}/src", "-MD", "-MT", "a.o", "-MF", "a.o.d",
            "-o", "a.o", "-c", source, cwd=build, env=os.environ | {"CCACHE_DIR": str(self.place / "ccache")}, check=True)
        self.assertEqual((build / "a.o.d").read_text().split(), ["a.o:", "../src/a.cpp", "../src/a.h"])

    def test_one_dead_source_of_packages_hinders_nobody(self):
        self.lack("cmake")
        if not IS_ROOT:
            self.stub("sudo", 'PATH=$STUBS:$PATH; "$@"')
        self.assertIn("plays", self.start())

    def test_no_program_that_fails_ends_the_start_without_a_word(self):
        for program in "apt-cache apt-get cat cmake dpkg-query find getent mkdir ninja sed stat sudo".split():
            self.lack("cmake")
            shutil.rmtree(self.game / "build", ignore_errors=True)
            self.stub(program, "exit 1")
            said = self.start()
            (self.stubs / program).unlink()
            if program in STUBS:
                self.stub(program, STUBS[program])
            with self.subTest(program):
                self.assertRegex(said, f"plays|{program}|could not all be installed|needs sudo")

    def test_packages_that_cannot_be_had_end_the_start_with_words(self):
        self.lack("cmake")
        self.stub("apt-get", "exit 100")
        said = self.start()
        self.assertNotIn("plays", said)
        self.assertRegex(said, "could not all be installed|su -c ./play")

    def test_ctrl_c_ends_the_start_without_a_complaint(self):
        self.lack("cmake")
        self.stub("sudo", 'PATH=$STUBS:$PATH; "$@"')
        for step in "update", "install":  # only what sudo runs hears of it
            self.stub("apt-get", f'[[ $* != *{step}* ]] || exit 130')
            with self.subTest(step):
                self.assertEqual(self.start(), "Installing cmake\n")
        self.lack("-")
        self.stub("ninja", "trap : INT; kill -INT 0; exit 2")  # which hears it and tidies up
        self.assertNotRegex(self.start(), "failed|plays")


@unittest.skipUnless(IS_ROOT, "only root can be several people")
class SeveralPeople(Start):
    def test_who_comes_as_root_plays_as_himself_and_leaves_nothing_to_root(self):
        for owner, who, variables, player in [
            (ANNA, "sudo", {"SUDO_UID": str(ANNA)}, "4001 plays in anna"),
            (ANNA, "sudo -E", {"SUDO_UID": str(ANNA), "HOME": str(self.homes[ANNA])}, "4001 plays in anna"),
            (ANNA, "somebody else's sudo", {"SUDO_UID": str(BERT)}, "4002 plays in bert"),
            (ANNA, "root", {}, "0 plays in root"),
            (ANNA, "root with another home", {"HOME": str(self.place)}, f"0 plays in {self.place.name}"),
            (ANNA, "root with a home on somebody's disk", {"HOME": str(self.homes[BERT])}, "0 plays in bert"),
            (ANNA, "root on a text console", {"DISPLAY": ""}, "takes pictures"),
            (UNKNOWN, "sudo in a container", {"SUDO_UID": str(UNKNOWN)}, "0 plays in root"),
        ]:
            with self.subTest(who, owner=owner):
                shutil.rmtree(self.game / "build", ignore_errors=True)
                shutil.rmtree(self.homes[ROOT] / ".local", ignore_errors=True)
                self.give(owner, self.game)
                self.assertIn(player, self.start(**variables))
                self.assertEqual(run("find", self.game, "!", "-uid", owner).stdout, "")

    def test_a_new_player_hears_nothing_of_sudo(self):
        (self.homes[ANNA] / ".cache").mkdir()  # root's, as some other program has left it
        self.give(ANNA, self.game)
        self.assertEqual(self.start(ANNA).splitlines()[1:], ["4001 plays in anna"])

    def test_a_game_that_root_has_saved_goes_on_and_says_how(self):
        (self.homes[ROOT] / SAVED).mkdir(parents=True)
        (self.game / "build").mkdir()
        (self.game / "build/packages.txt").touch()  # as older versions wrote it
        self.give(ANNA, self.game)
        by_sudo = self.start(SUDO_UID=str(ANNA))
        self.assertIn("0 plays in root", by_sudo)
        self.assertIn("only with sudo", by_sudo)
        without = self.start(ANNA)
        self.assertIn("4001 plays in anna", without)
        self.assertIn("sudo ./play", without)
        self.assertIn("0 plays in root", self.start(SUDO_UID=str(ANNA)))
        self.assertNotIn("sudo", self.start(ANNA))
        self.assertIn("0 plays in root", self.start(HOME=str(self.homes[BERT])))  # in a container

    def test_what_older_versions_have_left_to_root_goes_on(self):
        self.give(ANNA, self.game)
        self.start(ANNA)
        for left in self.game / "build", self.homes[ANNA] / ".local":
            with self.subTest(left=left.name):
                self.give(ROOT, left)
                left.chmod(0o700)
                self.assertIn("su -c ./play", self.start(ANNA))  # here, sudo refuses
                self.assertIn("4001 plays in anna", self.start(SUDO_UID=str(ANNA)))
                self.assertIn("4001 plays in anna", self.start(ANNA))
        closed = self.homes[ANNA] / SAVED / "saved"
        self.give(ROOT, closed)
        closed.chmod(0o600)
        self.assertIn("4001 plays in anna", self.start(SUDO_UID=str(ANNA)))

    def test_in_somebody_elses_folder_one_plays_what_is_built(self):
        self.give(ANNA, self.game)
        self.assertIn("Copy the folder", self.start(BERT))
        self.start(ANNA)
        self.give(ROOT, self.game / "build")  # by an older version
        self.assertEqual(self.start(BERT), "4002 plays in bert\n")
        (self.game / "src/changed").touch()
        self.assertRegex(self.start(BERT), "(?s)has changed.*4002 plays in bert")
        self.game = self.game.rename(self.place / "moved")
        self.assertIn("4002 plays in bert", self.start(BERT))


if __name__ == "__main__":
    unittest.main()
