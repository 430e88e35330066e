"""Thins a skin, as for distant cars and passers-by: pulls points onto their neighbours, the least missed first."""
import heapq
from collections import defaultdict

import numpy as np

from geometry import face_normals, unit

MOST_BENT = .86      # cosine between a new triangle and the normals at its corners; lower, the shading blotches


def thin(surface, tolerance, most_bent=MOST_BENT):
    """No part of the skin, and no border between colours, moves further than about `tolerance` metres, which may be
    one number for each point."""
    Thinning(surface, tolerance, most_bent).run()


class Thinning:
    def __init__(self, surface, tolerance, most_bent):
        self.most_bent = most_bent
        self.surface, self.limits = surface, np.broadcast_to(tolerance, len(surface.points)) ** 2
        self.points = np.pad(surface.points, ((0, 0), (0, 1)), constant_values=1)
        self.triangles = dict(enumerate(map(tuple, surface.triangles.tolist())))
        self.marks = (surface.tag * 10 + surface.chart).tolist()
        self.fans = defaultdict(set)
        for index, triangle in self.triangles.items():
            for point in triangle:
                self.fans[point].add(index)
        self.errors = self.plane_errors()

    def run(self):
        queue = [move for point in list(self.fans) if (move := self.best_move(point))]
        heapq.heapify(queue)
        while queue:
            queued = heapq.heappop(queue)
            move = self.best_move(queued[1])
            if move == queued:
                for neighbour in self.pull(*move[1:]):
                    if following := self.best_move(neighbour):
                        heapq.heappush(queue, following)
        left = np.array(sorted(self.triangles))
        surface = self.surface
        surface.triangles = np.array([self.triangles[index] for index in left])
        surface.chart, surface.tag = surface.chart[left], surface.tag[left]

    def plane_errors(self):
        """For each point the matrix that sums the squared distances to its planes, and to walls along its borders."""
        points, triangles = self.surface.points, self.surface.triangles
        normals = unit(face_normals(points, triangles))
        planes = np.column_stack([normals, -(normals * points[triangles[:, 0]]).sum(1)])
        errors = np.zeros((len(points), 4, 4))
        for corner in range(3):
            np.add.at(errors, triangles[:, corner], planes[:, :, None] * planes[:, None, :] / 12)
        for point, fan in self.fans.items():
            for other in self.border_neighbours(point):
                wall = unit(np.cross(points[other] - points[point], normals[min(fan & self.fans[other])]))
                plane = np.append(wall, -wall @ points[point])
                errors[point] += np.outer(plane, plane) / 2
        return errors

    def neighbours(self, point):
        return {other for index in self.fans[point] for other in self.triangles[index]} - {point}

    def border_neighbours(self, point):
        def on_border(other):
            marks = [self.marks[index] for index in self.fans[point] & self.fans[other]]
            return len(marks) != 2 or marks[0] != marks[1]
        return [other for other in self.neighbours(point) if on_border(other)]

    def best_move(self, point):
        """(error, point, target), or none. A point on a border only moves along it,
        a junction of borders not at all."""
        borders = self.border_neighbours(point)
        if not self.fans[point] or len(borders) not in (0, 2):
            return None
        targets = sorted(borders or self.neighbours(point))
        places = self.points[targets]
        errors = ((places @ self.errors[point]) * places).sum(1)
        for error, target in sorted(zip(errors.tolist(), targets)):
            if error < self.limits[point] and self.stays_smooth(point, target):
                return error, point, target
        return None

    def stays_smooth(self, point, target):
        moved = [[target if corner == point else corner for corner in self.triangles[index]]
                 for index in self.fans[point] - self.fans[target]]
        if not moved:
            return False
        moved = np.array(moved)
        normals = unit(face_normals(self.surface.points, moved))
        return (self.surface.normals[moved] * normals[:, None]).sum(2).min() > self.most_bent

    def pull(self, point, target):
        """Returns the points whose surroundings changed."""
        changed = self.neighbours(point)
        for index in list(self.fans[point]):
            triangle = self.triangles.pop(index)
            if target in triangle:
                for corner in triangle:
                    self.fans[corner].discard(index)
            else:
                self.triangles[index] = tuple(target if corner == point else corner for corner in triangle)
                self.fans[target].add(index)
        self.fans[point] = set()
        self.errors[target] += self.errors[point]
        return changed
